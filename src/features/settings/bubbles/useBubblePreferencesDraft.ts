import { useRef, useState } from "react";
import { useBubblePreferences, type BubblePreferences } from "@/conversation/messages";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";

/**
 * The preferences while the user changes them. Dragging a slider changes them faster than they can be stored, so only
 * the latest values are saved.
 */
export function useBubblePreferencesDraft() {
  const { preferences, save } = useBubblePreferences();
  const [draft, setDraft] = useState<BubblePreferences>();
  const waiting = useRef<BubblePreferences>(undefined);
  const isSaving = useRef(false);

  const store = async () => {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      while (waiting.current) {
        const next = waiting.current;
        waiting.current = undefined;
        await save(next);
      }
    } catch {
      waiting.current = undefined;
      showFeedback({ kind: "error", text: t("bubbleAppearance.saveFailed") });
    } finally {
      isSaving.current = false;
      setDraft(undefined);
    }
  };
  const shown = draft ?? preferences;
  const change = (changes: Partial<BubblePreferences>) => {
    waiting.current = { ...(waiting.current ?? shown), ...changes };
    setDraft(waiting.current);
    void store();
  };
  return { preferences: shown, change };
}
