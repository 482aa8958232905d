export { OfficialBeingDetailPage as default } from "@/features/beings/start/OfficialBeingDetailPage";
