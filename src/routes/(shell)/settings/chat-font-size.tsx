export { ChatFontSizePage as default } from "@/settings/bubbles/ChatFontSizePage";
