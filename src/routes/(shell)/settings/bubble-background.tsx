export { BubbleBackgroundPage as default } from "@/features/settings/bubbles/BubbleBackgroundPage";
