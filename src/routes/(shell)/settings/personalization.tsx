export { PersonalizationPage as default } from "@/features/settings/PersonalizationPage";
