export { PhoneHistorySearchPage as default } from "@/features/phone/search/PhoneHistorySearchPage";
