import type { ChatTextInputHandle } from "@/ui/input/KeyboardChatTextInput";

let isTypingAtHome = false;

export const noteTypingAtHome = (isTyping: boolean) => void (isTypingAtHome = isTyping);

/**
 * Moves the keyboard focus from the being's home to the composer of the chat that has just opened. The user may already
 * be typing the second message.
 */
export function goOnTyping(field: ChatTextInputHandle | null): void {
  if (!field || !isTypingAtHome) return;
  isTypingAtHome = false;
  field.focus();
}
