export { MinorModeEntryPage as default } from "@/features/settings/MinorModeEntryPage";
