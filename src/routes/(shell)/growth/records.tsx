export { GrowthRecordsPage as default } from "@/features/growth/GrowthRecordsPage";
