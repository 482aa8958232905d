/*
 * Keeps the theme mode in secure storage; whatever is stored there other than "light" or "dark" is
 * read as "system".
 */
import { secureStorage } from "@/platform/secureStorage";
import type { ThemeMode } from "./context";

const THEME_MODE_KEY = "ostrel_app_theme_mode";

export async function loadThemeMode(): Promise<ThemeMode> {
  const stored = await secureStorage.get(THEME_MODE_KEY);
  return stored === "light" || stored === "dark" ? stored : "system";
}

export async function saveThemeMode(mode: ThemeMode): Promise<void> {
  await secureStorage.set(THEME_MODE_KEY, mode);
}
