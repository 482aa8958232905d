export { SocialPostPage as default } from "@/features/plaza/SocialPostPage";
