export { ChoiceSheet } from "./ChoiceSheet";
export { SettingRow } from "./SettingRow";
export { ThemePicker } from "./ThemePicker";
export { SkinStudioNotice, useSkinAttention } from "./SkinStudioNotice";
