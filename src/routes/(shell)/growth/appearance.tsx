export { GrowthAppearancePage as default } from "@/features/growth/GrowthAppearancePage";
