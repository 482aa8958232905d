export { MinorModePasswordPage as default } from "@/settings/MinorModePasswordPage";
