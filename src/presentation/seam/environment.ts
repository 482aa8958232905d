import { useContext, useMemo } from "react";
import { useWindowDimensions } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { defaultAppearance } from "../builtin/appearance";
import type { PresentationAppearance, PresentationColors, PresentationEnvironment } from "../builtin/types";
import { OstrelLogo, useTheme, type ThemeColors } from "../theme";
import {
  PageCapabilitiesContext,
  PresentationScopeContext,
  PreviewSafeAreaInsetsContext,
  type Insets,
} from "./contexts";

/** The safe-area insets in effect: a preview's, else the device's. */
export function useInsets(): Insets {
  const device = useSafeAreaInsets();
  return useContext(PreviewSafeAreaInsetsContext) ?? device;
}

export function usePresentationAppearance(): PresentationAppearance {
  return useContext(PresentationScopeContext).appearance ?? defaultAppearance;
}

/** True only inside a `PresentationScope`. */
export function usePresentationActive(): boolean {
  return useContext(PresentationScopeContext).active ?? false;
}

/** What every slot is given beside its data. It keeps its identity while nothing in it changes. */
export function usePresentationEnvironment(): PresentationEnvironment {
  const theme = useTheme();
  const window = useWindowDimensions();
  const scope = useContext(PresentationScopeContext);
  const { top, right, bottom, left } = useInsets();
  const page = useContext(PageCapabilitiesContext);
  const appearance = usePresentationAppearance();
  const colors = tokenColors(theme.colors);
  const colorScheme = theme.resolvedTheme;
  const width = scope.width ?? window.width;
  const height = scope.height ?? window.height;
  const pageKind = scope.pageKind ?? "chat";
  return useMemo(
    () => ({
      appearance,
      BrandLogo: OstrelLogo,
      colorScheme,
      colors,
      width,
      height,
      safeArea: { top, right, bottom, left },
      pageKind,
      page,
    }),
    [appearance, colorScheme, colors, width, height, top, right, bottom, left, pageKind, page],
  );
}

const tokensOf = new WeakMap<ThemeColors, PresentationColors>();

/** The single colours of a theme, without its groups: one record per palette, so that slots can compare it by identity. */
export function tokenColors(colors: ThemeColors): PresentationColors {
  const known = tokensOf.get(colors);
  if (known) return known;
  const tokens = Object.fromEntries(
    Object.entries(colors).filter(([, color]) => typeof color === "string"),
  ) as PresentationColors;
  tokensOf.set(colors, tokens);
  return tokens;
}
