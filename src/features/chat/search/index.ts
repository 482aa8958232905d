export { ChatHistoryMatchPage } from "./ChatHistoryMatchPage";
export { ChatHistorySearchPage } from "./ChatHistorySearchPage";
