export { PrivacyStatementPage as default } from "@/features/settings/PrivacyStatementPage";
