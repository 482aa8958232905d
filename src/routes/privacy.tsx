export { PrivacyRoute as default } from "@/features/settings/agreementPages";
