export { ConfirmPersonaImportPage as default } from "@/features/beings/import/ConfirmPersonaImportPage";
