/*
 * Holds one stored on/off choice and shares it through a context. It is on unless the string
 * "false" is stored. A change is ignored until the stored value has been read and while another is
 * being saved; otherwise it is written first and applied once the write has succeeded. A failed
 * write leaves the choice as it was and shows a message.
 */
import { createContext, useContext, useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { keyValue } from "@/platform/keyValue";

/** Whether replies tell how many memories they recalled. */
type RecallDisplaySetting = {
  enabled: boolean;
  /** The stored choice has been read, or can't be. */
  ready: boolean;
  saving: boolean;
  setEnabled: (enabled: boolean) => Promise<void>;
};

const KEY = "ostrel_chat_show_recall_count";

const RecallDisplayContext = createContext<RecallDisplaySetting>({
  enabled: true,
  ready: false,
  saving: false,
  setEnabled: async () => {},
});

export const useRecallDisplay = () => useContext(RecallDisplayContext);

export function RecallDisplayProvider({ children }: { children?: ReactNode }) {
  const [enabled, setEnabled] = useState(true);
  const [ready, setReady] = useState(false);
  const [saving, setSaving] = useState(false);
  // A second tap comes before the first has been drawn.
  const isSaving = useRef(false);
  useEffect(() => {
    let mounted = true;
    // A failed read keeps the default and still sets ready; otherwise save would ignore every
    // change.
    keyValue
      .get(KEY)
      .then((stored) => mounted && setEnabled(stored !== "false"))
      .catch(() => {})
      .finally(() => mounted && setReady(true));
    return () => {
      mounted = false;
    };
  }, []);
  const value = useMemo(() => {
    const save = async (next: boolean) => {
      // Waiting for ready also keeps the stored value from arriving late and replacing a newer
      // choice.
      if (!ready || isSaving.current) return;
      isSaving.current = true;
      setSaving(true);
      try {
        await keyValue.set(KEY, String(next));
        setEnabled(next);
      } catch {
        showFeedback({ kind: "error", text: t("settings.recallDisplaySaveFailed") });
      } finally {
        isSaving.current = false;
        setSaving(false);
      }
    };
    return { enabled, ready, saving, setEnabled: save };
  }, [enabled, ready, saving]);
  return <RecallDisplayContext.Provider value={value}>{children}</RecallDisplayContext.Provider>;
}
