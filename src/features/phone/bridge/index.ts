export { OstrelBridgePage } from "./OstrelBridgePage";
export { OstrelBridgeSettingsPage } from "./OstrelBridgeSettingsPage";
