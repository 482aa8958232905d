export { ChatBubbleSkinPage as default } from "@/features/settings/bubbles/BubbleBackgroundPage";
