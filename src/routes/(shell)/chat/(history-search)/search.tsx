export { ChatHistorySearchPage as default } from "@/messages/search";
