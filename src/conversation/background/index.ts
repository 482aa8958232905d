export { BeingChatBackground } from "./BeingChatBackground";
export { useBeingSurface } from "./useBeingSurface";
