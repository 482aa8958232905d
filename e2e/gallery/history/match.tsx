/*
 * Shows the match page, and supplies a working address when it is opened without one.
 */
import { Redirect, useLocalSearchParams } from "expo-router";
import { ChatHistoryMatchPage } from "@/features/chat/search/ChatHistoryMatchPage";

/** A chat from a found message on. */
export default function Match() {
  const { chatId } = useLocalSearchParams<{ chatId?: string }>();
  if (!chatId) {
    // Message 102 is the third line of chat 1, and it contains the keyword.
    return <Redirect href={"/history/match?beingId=mira&chatId=1&messageId=102&keyword=boat"} />;
  }
  return <ChatHistoryMatchPage />;
}
