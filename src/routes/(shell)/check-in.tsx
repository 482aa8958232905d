export { CheckInPage as default } from "@/features/wallet/CheckInPage";
