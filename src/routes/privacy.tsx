export { PrivacyRoute as default } from "@/settings/agreementPages";
