export { GrowthWorkPage as default } from "@/features/growth/works/GrowthWorkPage";
