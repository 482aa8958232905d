export { ChatHistoryMatchPage } from "./ChatHistoryMatchPage";
export { ChatHistorySearchPage } from "./ChatHistorySearchPage";
export * from "./historySearch";
export { HistorySearchInput } from "./HistorySearchInput";
export { HistorySearchPreview } from "./HistorySearchPreview";
