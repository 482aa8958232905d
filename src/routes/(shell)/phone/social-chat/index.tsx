export { SocialChatPage as default } from "@/features/people/chat/SocialChatPage";
