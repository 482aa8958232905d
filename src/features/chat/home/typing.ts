import type { ChatTextInputHandle } from "@/ui/input/KeyboardChatTextInput";

let isTypingAtHome = false;

export const noteTypingAtHome = (isTyping: boolean) => void (isTypingAtHome = isTyping);

/**
 * Gives the composer of a chat that has just opened the keyboard of the being's home: whoever has sent the first message
 * may be in the middle of the next one.
 */
export function goOnTyping(field: ChatTextInputHandle | null): void {
  if (!field || !isTypingAtHome) return;
  isTypingAtHome = false;
  field.focus();
}
