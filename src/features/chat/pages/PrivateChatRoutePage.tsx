/*
 * Draws the chat page unless useOpenChat supplies something to show instead.
 */
import { ChatPage } from "./ChatPage";
import { useOpenChat } from "./useOpenChat";

/** The open chat. */
export function PrivateChatRoutePage() {
  const { chat, inPlace } = useOpenChat(true);
  return inPlace ?? <ChatPage chat={chat} />;
}
