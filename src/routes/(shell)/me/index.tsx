export { LegacyMePage as default } from "@/settings/LegacyMePage";
