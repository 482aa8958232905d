import type { Ref } from "react";
import { TextInput, type TextInputProps } from "@/slots/theme/Text";

/** The methods that other components may call on a field. */
export type ChatTextInputHandle = { focus: () => void; blur: () => void };

export type KeyboardChatTextInputProps = Omit<TextInputProps, "ref"> & { ref?: Ref<ChatTextInputHandle> };

/** The native field: it reports the height of its text as the text changes. */
export function KeyboardChatTextInput({ ref, ...field }: KeyboardChatTextInputProps) {
  return <TextInput ref={ref as TextInputProps["ref"]} {...field} />;
}
