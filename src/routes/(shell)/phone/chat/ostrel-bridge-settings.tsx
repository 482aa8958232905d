export { OstrelBridgeSettingsPage as default } from "@/features/phone/bridge/OstrelBridgeSettingsPage";
