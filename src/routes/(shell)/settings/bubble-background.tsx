export { BubbleBackgroundPage as default } from "@/settings/bubbles/BubbleBackgroundPage";
