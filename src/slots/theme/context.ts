import { createContext, useContext } from "react";
import type { PresentationColorScheme } from "../builtin/types";
import type { ThemeColors } from "./colors";

export type ThemeMode = PresentationColorScheme | "system";

/** By the class that asks for them: "font-geist", "font-geist-medium", "font-geist-semibold". */
export type Typefaces = Record<"geist" | "geist-medium" | "geist-semibold", unknown>;

export type ThemeContextValue = {
  /** What the user chose, whatever is in effect at this place. */
  mode: ThemeMode;
  ready: boolean;
  resolvedTheme: PresentationColorScheme;
  colors: ThemeColors;
  /** The typefaces of a skin. */
  typefaces?: Typefaces;
  setMode: (mode: ThemeMode) => Promise<void>;
};

export const ThemeContext = createContext<ThemeContextValue | null>(null);

export function useTheme(): ThemeContextValue {
  const theme = useContext(ThemeContext);
  if (!theme) throw new Error("useTheme must be used inside ThemeProvider");
  return theme;
}
