export { GrowthPage as default } from "@/features/growth/GrowthPage";
