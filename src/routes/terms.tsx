export { TermsRoute as default } from "@/features/settings/agreementPages";
