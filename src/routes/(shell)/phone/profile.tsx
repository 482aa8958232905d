export { SocialProfilePage as default } from "@/features/people/SocialProfilePage";
