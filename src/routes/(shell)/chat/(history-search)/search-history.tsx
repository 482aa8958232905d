export { ChatHistoryMatchPage as default } from "@/features/chat/search/ChatHistoryMatchPage";
