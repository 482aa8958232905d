export { SocialChatPage as default } from "@/features/people/SocialChatPage";
