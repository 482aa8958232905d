export { ChatFontSizePage as default } from "@/features/settings/bubbles/ChatFontSizePage";
