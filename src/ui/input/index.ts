export { chatComposerInputStyle, ChatTextInput, type ChatTextInputProps } from "./ChatTextInput";
export type { ChatTextInputHandle } from "./KeyboardChatTextInput";
export { TextEditBottomSheet } from "./TextEditBottomSheet";
export { useChatInputLayout } from "./useChatInputLayout";
