export { OstrelBridgePage as default } from "@/features/phone/bridge/OstrelBridgePage";
