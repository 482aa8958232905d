export { ChatHistorySearchPage as default } from "@/features/chat/search/ChatHistorySearchPage";
