import { useCallback, useEffect, useState } from "react";
import type { SpokenMessage } from "@/data/queries/messages";
import { readChatHistory } from "./chatHistory";

export type ChatHistoryMatchState = {
  scopeKey: string;
  status: "ready" | "missing" | "error";
  /** Oldest first. */
  messages: SpokenMessage[];
  /** Index of the first message shown. */
  startIndex: number;
};

const OLDER_PAGE = 5;

/** A chat from the found message on; undefined while it loads. */
export function useChatHistoryMatch(beingId: string, chatId: string, messageId: string) {
  const scopeKey = `search:${beingId}:${chatId}:${messageId}`;
  const [loaded, setLoaded] = useState<ChatHistoryMatchState>();
  const state = loaded?.scopeKey === scopeKey ? loaded : undefined;

  useEffect(() => {
    let current = true;
    const show = (status: ChatHistoryMatchState["status"], messages: SpokenMessage[] = [], startIndex = 0) => {
      if (current) setLoaded({ scopeKey, status, messages, startIndex });
    };
    readChatHistory(beingId, chatId).then(
      (messages) => {
        const found = messages.findIndex(({ id }) => id === messageId);
        if (found < 0) show("missing");
        else show("ready", messages, found);
      },
      (error: unknown) => {
        console.warn("[history search] chat not read", { chatId, error: String(error) });
        show("error");
      },
    );
    return () => {
      current = false;
    };
  }, [scopeKey, beingId, chatId, messageId]);

  const seen = state?.startIndex ?? 0;
  /** Loads one more page. Further calls do nothing until the list has been drawn again. */
  const loadEarlier = useCallback(() => {
    setLoaded((now) => {
      if (now?.scopeKey !== scopeKey || now.startIndex !== seen) return now;
      return { ...now, startIndex: Math.max(0, seen - OLDER_PAGE) };
    });
  }, [scopeKey, seen]);
  return { scopeKey, state, loadEarlier };
}
