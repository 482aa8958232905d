import { createContext, useCallback, useContext, useEffect, useMemo, useState, type ReactNode } from "react";
import { appState } from "@/platform/appState";
import { device } from "@/platform/device";
import { secureStorage } from "@/platform/secureStorage";
import { changeLanguage, resolveAppLanguage, type LanguageMode } from ".";

const MODE_KEY = "ostrel_app_language_mode";

async function loadLanguageMode(): Promise<LanguageMode> {
  const stored = await secureStorage.get(MODE_KEY);
  return stored === "zh-CN" || stored === "en" ? stored : "system";
}

function saveLanguageMode(mode: LanguageMode): Promise<void> {
  return secureStorage.set(MODE_KEY, mode);
}

type LanguageSetting = {
  mode: LanguageMode;
  /** False until the stored mode applies. */
  ready: boolean;
  setMode(mode: LanguageMode): Promise<void>;
};

const LanguageContext = createContext<LanguageSetting | undefined>(undefined);

function followDeviceLanguage(): () => void {
  const follow = () => void changeLanguage(resolveAppLanguage("system"));
  follow();
  const stops = [device.subscribeLocales(follow), appState.subscribe((active) => active && follow())];
  return () => stops.forEach((stop) => stop());
}

export function LanguageProvider({ children }: { children: ReactNode }) {
  const [mode, applyMode] = useState<LanguageMode>();

  useEffect(() => {
    let mounted = true;
    async function restore(): Promise<LanguageMode> {
      try {
        const stored = await loadLanguageMode();
        await changeLanguage(resolveAppLanguage(stored));
        return stored;
      } catch (error) {
        console.warn("[OstrelStartup] language-restore-failed", error);
        return "system";
      }
    }
    void restore().then((restored) => mounted && applyMode(restored));
    return () => {
      mounted = false;
    };
  }, []);

  useEffect(() => (mode === "system" ? followDeviceLanguage() : undefined), [mode]);

  const setMode = useCallback(async (next: LanguageMode) => {
    await changeLanguage(resolveAppLanguage(next));
    applyMode(next);
    await saveLanguageMode(next);
  }, []);

  const setting = useMemo(
    () => ({ mode: mode ?? "system", ready: mode !== undefined, setMode }) satisfies LanguageSetting,
    [mode, setMode],
  );
  return <LanguageContext value={setting}>{children}</LanguageContext>;
}

export function useLanguageSetting(): LanguageSetting {
  const setting = useContext(LanguageContext);
  if (!setting) throw new Error("useLanguageSetting must be used inside LanguageProvider");
  return setting;
}
