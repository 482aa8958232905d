export { ChatListRoutePage as default } from "@/chat/pages/ChatListRoutePage";
