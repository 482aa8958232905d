export { BeingListPage as default } from "@/features/beings/BeingListPage";
