import { useMemo } from "react";
import { useTranslation } from "@/core/i18n";
import type { PresentationColorScheme } from "@/slots/seam";
import { themeColors, useTheme, type ThemeColors } from "@/slots/theme";

/** The family of headings: the app's own has no Chinese characters. */
export const useTitleFont = () => (useTranslation().language === "en" ? "Newsreader_500Medium" : "serif");

const fixed = {
  light: { glow: "#B2A8C8", filament: "#8B829E", mist: "#B9CAC3" },
  dark: { glow: "#827A9B", filament: "#B9ACC9", mist: "#77978F" },
};

function hippocampusPalette(colors: ThemeColors, scheme: PresentationColorScheme) {
  // If the user's skin has its own accent colour, it is used here, too.
  const warm = colors.accent === themeColors[scheme].accent ? colors.inner : colors.accent;
  return {
    background: colors.surface,
    panel: colors.surfaceRaised,
    soft: colors.soft,
    ink: colors.ink,
    muted: colors.secondary,
    line: colors.border,
    accent: colors.accent,
    solid: colors.accentSolid,
    warm,
    warmText: warm,
    shadow: colors.shadow,
    onAccent: colors.onAccent,
    ...fixed[scheme],
  };
}

export type HippocampusPalette = ReturnType<typeof hippocampusPalette>;

export function useHippocampusPalette(): HippocampusPalette {
  const { colors, resolvedTheme } = useTheme();
  // Memoized, because the figure of memories redraws hundreds of lines for a new palette object.
  return useMemo(() => hippocampusPalette(colors, resolvedTheme), [colors, resolvedTheme]);
}
