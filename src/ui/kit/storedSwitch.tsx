import { createContext, useContext, useMemo, type ReactNode } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { useStoredSetting } from "@/core/shared/useStoredSetting";
import { keyValue } from "@/platform/keyValue";

export interface StoredSwitch {
  enabled: boolean;
  /** The stored choice has been read, or can't be. */
  ready: boolean;
  saving: boolean;
  setEnabled: (enabled: boolean) => Promise<void>;
}

/** A setting that is on or off and is stored on this device. Returns its provider, and the hook that reads it. */
export function createStoredSwitch(key: string, { initially, failure }: { initially: boolean; failure: string }) {
  const restore = () =>
    keyValue.get(key).then(
      (stored) => (stored === "true" || stored === "false" ? stored === "true" : initially),
      () => initially,
    );
  const Context = createContext<StoredSwitch>({
    enabled: initially,
    ready: false,
    saving: false,
    setEnabled: async () => {},
  });

  function Provider({ children }: { children?: ReactNode }) {
    const [stored, setStored] = useStoredSetting(restore);
    const ready = stored !== undefined;
    const enabled = stored ?? initially;
    const [saving, run] = useOneAtATime();
    const value = useMemo(() => {
      const save = async (next: boolean) => {
        try {
          await keyValue.set(key, String(next));
          setStored(next);
        } catch {
          showFeedback({ kind: "error", text: t(failure) });
        }
      };
      const setEnabled = async (next: boolean) => void (ready && (await run(() => save(next))));
      return { enabled, ready, saving, setEnabled };
    }, [enabled, ready, saving, run, setStored]);
    return <Context.Provider value={value}>{children}</Context.Provider>;
  }

  return [Provider, () => useContext(Context)] as const;
}
