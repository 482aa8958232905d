import { createContext, useContext, useMemo, useRef, useState, type ReactNode } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { keyValue } from "@/platform/keyValue";
import { useStoredSetting } from "@/presentation/useStoredSetting";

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

const restoreChoice = () =>
  keyValue.get(KEY).then(
    (stored) => stored !== "false",
    () => true,
  );

export const useRecallDisplay = () => useContext(RecallDisplayContext);

export function RecallDisplayProvider({ children }: { children?: ReactNode }) {
  const [stored, setStored] = useStoredSetting(restoreChoice);
  const ready = stored !== undefined;
  const enabled = stored ?? true;
  const [saving, setSaving] = useState(false);
  // A second tap comes before the first has been drawn.
  const isSaving = useRef(false);
  const value = useMemo(() => {
    const save = async (next: boolean) => {
      if (!ready || isSaving.current) return;
      isSaving.current = true;
      setSaving(true);
      try {
        await keyValue.set(KEY, String(next));
        setStored(next);
      } catch {
        showFeedback({ kind: "error", text: t("settings.recallDisplaySaveFailed") });
      } finally {
        isSaving.current = false;
        setSaving(false);
      }
    };
    return { enabled, ready, saving, setEnabled: save };
  }, [enabled, ready, saving, setStored]);
  return <RecallDisplayContext.Provider value={value}>{children}</RecallDisplayContext.Provider>;
}
