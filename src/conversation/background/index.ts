export { BeingChatBackground } from "./BeingChatBackground";
