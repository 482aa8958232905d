export { SocialFriendsPage as default } from "@/features/people/friends/SocialFriendsPage";
