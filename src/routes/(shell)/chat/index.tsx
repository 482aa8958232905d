export { ChatListRoutePage as default } from "@/features/chat/pages/ChatListRoutePage";
