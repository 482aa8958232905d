export { fillLocalLegacyChat, type LegacyChatFillResult } from "./fillLocalLegacyChat";
export { LegacyFillBanner } from "./LegacyFillBanner";
export { useLegacyChatFill, type LegacyFillPhase } from "./useLegacyChatFill";
