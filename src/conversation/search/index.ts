export * from "./historySearch";
export { HistorySearchInput } from "./HistorySearchInput";
export { HistorySearchPreview } from "./HistorySearchPreview";
