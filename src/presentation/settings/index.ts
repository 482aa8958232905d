export { ChoiceSheet } from "./ChoiceSheet";
export { ThemePicker } from "./ThemePicker";
export { SkinStudioNotice, useSkinAttention } from "./SkinStudioNotice";
