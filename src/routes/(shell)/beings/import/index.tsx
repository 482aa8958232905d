export { ImportBeingPage as default } from "@/features/beings/import/ImportBeingPage";
