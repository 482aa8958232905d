export { ChatHistoryMatchPage as default } from "@/messages/search";
