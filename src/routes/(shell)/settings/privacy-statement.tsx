export { PrivacyStatementPage as default } from "@/settings/PrivacyStatementPage";
