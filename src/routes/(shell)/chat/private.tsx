export { PrivateChatRoutePage as default } from "@/chat/pages/PrivateChatRoutePage";
