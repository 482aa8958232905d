export { PhoneHistoryMatchPage as default } from "@/features/phone/search/PhoneHistoryMatchPage";
