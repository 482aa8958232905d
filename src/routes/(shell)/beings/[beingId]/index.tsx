export { BeingDetailPage as default } from "@/features/beings/detail/BeingDetailPage";
