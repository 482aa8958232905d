export { BeingChatBackground } from "./BeingChatBackground";
export { BeingChatBackgroundEditor } from "./BeingChatBackgroundEditor";
