export { ImportDonePage as default } from "@/features/beings/import/ImportDonePage";
