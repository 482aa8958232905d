export { PersonalizationPage as default } from "@/settings/PersonalizationPage";
