import { useCallback, useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { observeLegacyImportState } from "@/data/queries/chats";
import { sessionStore } from "@/session/state";
import { fillLocalLegacyChat, needsLegacyFill } from "./fillLocalLegacyChat";

export type LegacyFillPhase = "idle" | "filling" | "failed";

type ChatFill = { chatId: string | null; stored: string; phase: LegacyFillPhase; errorMessage: string };

const unknownFill = (chatId: string | null): ChatFill => ({ chatId, stored: "", phase: "idle", errorMessage: "" });

/** Has the open chat filled from the earlier website account: by itself each time it is opened, then on request. */
export function useLegacyChatFill(chatId: string | null, enabled: boolean) {
  const [fill, setFill] = useState(() => unknownFill(chatId));
  if (fill.chatId !== chatId) setFill(unknownFill(chatId));
  /** What arrives for a chat that isn't open any more changes nothing. */
  const change = useCallback(
    (changes: Partial<ChatFill>) => setFill((now) => (now.chatId === chatId ? { ...now, ...changes } : now)),
    [chatId],
  );

  const startedByItself = useRef(false);
  useEffect(() => {
    if (!chatId) return;
    const stop = observeLegacyImportState(chatId, (stored) => change({ stored }));
    return () => {
      startedByItself.current = false;
      stop();
    };
  }, [chatId, change]);

  const retry = useCallback(async () => {
    if (!chatId) return;
    change({ phase: "filling", errorMessage: "" });
    const { accessToken, legacyAccessToken } = sessionStore.getState();
    try {
      const result = await fillLocalLegacyChat(chatId, accessToken, legacyAccessToken);
      change(result.status === "failed" ? { phase: "failed", errorMessage: result.message } : { phase: "idle" });
    } catch {
      // The server has filled the chat, but its messages didn't arrive.
      change({ phase: "failed" });
    }
  }, [chatId, change]);

  const { stored, phase, errorMessage } = fill;
  // An app that started offline has no token yet, and fills the chat once it has one.
  const canFill = useStore(sessionStore, ({ accessToken }) => enabled && Boolean(accessToken));
  useEffect(() => {
    if (!canFill || stored !== "pending" || startedByItself.current) return;
    startedByItself.current = true;
    void retry();
  }, [canFill, stored, retry]);

  const storedPhase: LegacyFillPhase = stored === "failed" ? "failed" : stored === "pending" ? "filling" : "idle";
  return {
    /** Nothing can be sent to the chat yet. */
    active: needsLegacyFill(stored) || phase === "filling",
    phase: phase === "idle" ? storedPhase : phase,
    errorMessage,
    retry,
  };
}
