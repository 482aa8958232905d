export { LegacyMePage as default } from "@/features/settings/LegacyMePage";
