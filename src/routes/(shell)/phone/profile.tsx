export { SocialProfilePage as default } from "@/features/people/friends/SocialProfilePage";
