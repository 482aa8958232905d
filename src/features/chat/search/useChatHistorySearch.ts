import { useEffect, useRef, useState } from "react";
import { useFirstFill } from "@/data/sync/firstFill";
import { systemClock } from "@/platform/clock";
import { dismissKeyboard } from "@/platform/keyboard";
import { useAvailableChats } from "@/session/available";
import { searchChatHistory, type HistorySearchGroup } from "./chatHistory";

const TYPING_PAUSE_MS = 600;

/** While the search goes on, `groups` are the first ones. */
type Outcome = { scope: string; groups: HistorySearchGroup[]; searching: boolean; failed: boolean };

/** Looks for a keyword once the user has stopped typing, and again when the chats change or older messages have come. */
export function useChatHistorySearch(beingId: string, input: string) {
  const keyword = input.trim();
  const chats = useAvailableChats();
  const isFilling = useFirstFill((fill) => fill.isRunning);
  const [last, setLast] = useState<Outcome>();
  const scope = JSON.stringify([beingId, keyword]);
  const answered = useRef("");

  useEffect(() => {
    if (!keyword || !beingId) return;
    let current = true;
    const publish = (groups: HistorySearchGroup[], state?: Partial<Outcome>) => {
      if (!current) return;
      setLast({ scope, groups, searching: false, failed: false, ...state });
      // The keyboard closes only after the first answer: a search repeated for a new message must not interrupt the
      // user's typing.
      if (answered.current !== scope) dismissKeyboard();
      answered.current = scope;
    };
    const search = async () => {
      try {
        const showFirst = (groups: HistorySearchGroup[]) => {
          // A repeated search leaves the whole answer in place until it has the next.
          if (answered.current !== scope && groups.length > 0) publish(groups, { searching: true });
        };
        const groups = await searchChatHistory(beingId, keyword, chats, showFirst);
        if (!isFilling) publish(groups);
        else showFirst(groups);
      } catch (error) {
        console.warn("[history search] failed", { error: String(error) });
        publish([], { failed: true });
      }
    };
    const timer = systemClock.setTimeout(() => void search(), TYPING_PAUSE_MS);
    return () => {
      current = false;
      systemClock.clearTimeout(timer);
    };
  }, [beingId, keyword, scope, chats, isFilling]);

  /** Undefined until there is an answer for this keyword. */
  return last?.scope === scope ? last : undefined;
}
