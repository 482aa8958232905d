export { SocialPostPage as default } from "@/features/people/plaza/SocialPostPage";
