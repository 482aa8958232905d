export { ConfirmImportPage as default } from "@/features/beings/import/ConfirmImportPage";
