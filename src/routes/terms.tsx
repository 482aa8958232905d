export { TermsRoute as default } from "@/settings/agreementPages";
