export { MinorModeEntryPage as default } from "@/settings/MinorModeEntryPage";
