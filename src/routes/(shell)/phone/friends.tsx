export { SocialFriendsPage as default } from "@/features/people/SocialFriendsPage";
