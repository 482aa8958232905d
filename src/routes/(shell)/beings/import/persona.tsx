export { ImportPersonaPage as default } from "@/features/beings/import/ImportPersonaPage";
