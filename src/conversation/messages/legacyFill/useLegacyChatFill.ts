import { useCallback, useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { observeLegacyImportState } from "@/data/queries/chats";
import { sessionStore } from "@/session/state";
import { fillLocalLegacyChat, needsLegacyFill } from "./fillLocalLegacyChat";

export type LegacyFillPhase = "idle" | "filling" | "failed";

type ChatFill = { chatId: string | null; stored: string; phase: LegacyFillPhase; errorMessage: string };

const unknownFill = (chatId: string | null): ChatFill => ({ chatId, stored: "", phase: "idle", errorMessage: "" });

/**
 * Imports the open chat's messages from the earlier website account: automatically when the chat is opened, then on
 * request.
 */
export function useLegacyChatFill(chatId: string | null, enabled: boolean) {
  const [fill, setFill] = useState(() => unknownFill(chatId));
  if (fill.chatId !== chatId) setFill(unknownFill(chatId));
  /** Ignores results for a chat that is no longer open. */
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
      // The server has imported the messages, but syncing them has failed.
      change({ phase: "failed" });
    }
  }, [chatId, change]);

  const { stored, phase, errorMessage } = fill;
  // If the app started offline, the import begins when there is a token.
  const canFill = useStore(sessionStore, ({ accessToken }) => enabled && Boolean(accessToken));
  useEffect(() => {
    if (!canFill || stored !== "pending" || startedByItself.current) return;
    startedByItself.current = true;
    void retry();
  }, [canFill, stored, retry]);

  const storedPhase: LegacyFillPhase = stored === "failed" ? "failed" : stored === "pending" ? "filling" : "idle";
  return {
    /** True while messages can't be sent to this chat yet. */
    active: needsLegacyFill(stored) || phase === "filling",
    phase: phase === "idle" ? storedPhase : phase,
    errorMessage,
    retry,
  };
}
