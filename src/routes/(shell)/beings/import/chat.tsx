export { ImportChatHistoryPage as default } from "@/features/beings/import/ImportChatHistoryPage";
