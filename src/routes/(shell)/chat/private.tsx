export { PrivateChatRoutePage as default } from "@/features/chat/pages/PrivateChatRoutePage";
