export { MinorModePasswordPage as default } from "@/features/settings/MinorModePasswordPage";
