export { ChatBubbleSkinPage as default } from "@/settings/bubbles/BubbleBackgroundPage";
