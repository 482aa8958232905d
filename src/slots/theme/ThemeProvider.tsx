/*
 * Combines the user's stored choice, the device's scheme and `followSystem` into one theme, and
 * hands it on twice: through the context for code that reads colours, and through Uniwind for the
 * utility classes. While the choice or `followSystem` is unknown, `ready` is false and the
 * device's scheme is drawn.
 */
import { useEffect, useMemo, type ReactNode } from "react";
import { useColorScheme } from "react-native";
import { useStoredSetting } from "@/core/shared/useStoredSetting";
import { appState } from "@/platform/appState";
import { SystemBars } from "@/platform/systemBars";
import { themeColors } from "./colors";
import { ThemeContext, type ThemeMode } from "./context";
import { Uniwind } from "./styling";
import { loadThemeMode, saveThemeMode } from "./themeMode";
import { ThemeScope } from "./ThemeScope";

type ThemeProviderProps = {
  children?: ReactNode;
  /** Follow the device while no one is signed in; null while that isn't known yet. */
  followSystem?: boolean | null;
};

export function ThemeProvider({ children, followSystem = false }: ThemeProviderProps) {
  const [chosen, setChosen] = useStoredSetting(restoreThemeMode);
  const deviceScheme = useColorScheme() === "dark" ? "dark" : "light";
  const effective = effectiveMode(chosen, followSystem);
  const resolvedTheme = effective === "light" || effective === "dark" ? effective : deviceScheme;

  useEffect(() => {
    if (!effective) return;
    Uniwind.setTheme(effective);
    // A fixed theme needs no listener, as the device's scheme can't change it.
    if (effective !== "system") return;
    // The device may have changed its scheme while the app slept.
    return appState.subscribe((active) => active && Uniwind.setTheme("system"));
  }, [effective]);

  const value = useMemo(
    () => ({
      mode: chosen ?? "system",
      ready: effective !== undefined,
      resolvedTheme,
      colors: themeColors[resolvedTheme],
      setMode: (mode: ThemeMode) => {
        // The screen changes at once; the returned promise is that of the write, so a caller can
        // see it fail.
        setChosen(mode);
        return saveThemeMode(mode);
      },
    }),
    [chosen, setChosen, effective, resolvedTheme],
  );

  return (
    <ThemeContext.Provider value={value}>
      <ThemeScope theme={resolvedTheme}>
        <SystemBars scheme={resolvedTheme} />
        {children}
      </ThemeScope>
    </ThemeContext.Provider>
  );
}

/**
 * A failed read counts as "system", so that `ready` doesn't wait for a choice that won't come.
 */
const restoreThemeMode = () =>
  loadThemeMode().catch((error: unknown) => {
    console.warn("[OstrelStartup] theme-restore-failed", error);
    return "system" as const;
  });

/**
 * Undefined means "not known yet". With "dark" chosen and `followSystem` true, the result is
 * "system", while the context's `mode` still says "dark".
 */
function effectiveMode(chosen: ThemeMode | undefined, followSystem: boolean | null): ThemeMode | undefined {
  if (!chosen || followSystem === null) return undefined;
  return followSystem ? "system" : chosen;
}
