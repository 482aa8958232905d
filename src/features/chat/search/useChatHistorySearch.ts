import { useEffect, useRef, useState } from "react";
import { systemClock } from "@/platform/clock";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAvailableChats } from "@/session/available";
import { searchChatHistory, type HistorySearchGroup } from "./chatHistory";

const TYPING_PAUSE_MS = 600;

type Outcome = { scope: string; groups: HistorySearchGroup[]; failed: boolean };

/** Looks for a keyword once the user has stopped typing, and again when the chats change. */
export function useChatHistorySearch(beingId: string, input: string) {
  const keyword = input.trim();
  const chats = useAvailableChats();
  const [last, setLast] = useState<Outcome>();
  const scope = JSON.stringify([beingId, keyword]);
  const answered = useRef("");

  useEffect(() => {
    if (!keyword || !beingId) return;
    let current = true;
    const search = async () => {
      const outcome = await searchChatHistory(beingId, keyword, chats).then(
        (groups) => ({ groups, failed: false }),
        (error: unknown) => {
          console.warn("[history search] failed", { error: String(error) });
          return { groups: [], failed: true };
        },
      );
      if (!current) return;
      setLast({ scope, ...outcome });
      // A search that a new message repeats mustn't take the keyboard from a user who goes on typing.
      if (answered.current !== scope) dismissKeyboard();
      answered.current = scope;
    };
    const timer = systemClock.setTimeout(() => void search(), TYPING_PAUSE_MS);
    return () => {
      current = false;
      systemClock.clearTimeout(timer);
    };
  }, [beingId, keyword, scope, chats]);

  /** Undefined until the search for this very keyword has ended; a repeated search leaves the last answer in place. */
  return last?.scope === scope ? last : undefined;
}
