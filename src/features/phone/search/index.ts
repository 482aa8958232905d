export { PhoneHistoryMatchPage } from "./PhoneHistoryMatchPage";
export { PhoneHistorySearchPage } from "./PhoneHistorySearchPage";
