export { TermsPage as default } from "@/settings/agreementPages";
