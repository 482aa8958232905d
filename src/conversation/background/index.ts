export { BeingChatBackground } from "./BeingChatBackground";
export { BeingChatBackgroundEditor } from "./BeingChatBackgroundEditor";
export { growthBackground, useGrowthAppearance } from "./growthBackground";
