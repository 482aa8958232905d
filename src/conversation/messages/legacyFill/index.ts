export { LegacyFillBanner } from "./LegacyFillBanner";
export { useLegacyChatFill } from "./useLegacyChatFill";
