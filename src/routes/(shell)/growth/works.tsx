export { GrowthWorksPage as default } from "@/features/growth/works/GrowthWorksPage";
