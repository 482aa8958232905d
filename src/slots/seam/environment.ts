import { useContext, useMemo } from "react";
import { useWindowDimensions } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { defaultAppearance, resolveAppearance } from "../builtin/appearance";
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

/**
 * What every slot is given beside its data. It keeps its identity while nothing in it changes. Slots get copies: a skin
 * that writes into its theme must not recolour the app for good.
 */
export function usePresentationEnvironment(): PresentationEnvironment {
  const theme = useTheme();
  const window = useWindowDimensions();
  const scope = useContext(PresentationScopeContext);
  const { top, right, bottom, left } = useInsets();
  const page = useContext(PageCapabilitiesContext);
  const appearance = usePresentationAppearance();
  const { colors } = theme;
  const colorScheme = theme.resolvedTheme;
  const width = scope.width ?? window.width;
  const height = scope.height ?? window.height;
  const pageKind = scope.pageKind ?? "chat";
  return useMemo(
    () => ({
      appearance: resolveAppearance(appearance),
      BrandLogo: OstrelLogo,
      colorScheme,
      colors: tokenColors(colors),
      width,
      height,
      safeArea: { top, right, bottom, left },
      pageKind,
      page,
    }),
    [appearance, colorScheme, colors, width, height, top, right, bottom, left, pageKind, page],
  );
}

/** A copy of a theme's single colours, without its groups. */
export const tokenColors = (colors: ThemeColors) =>
  Object.fromEntries(Object.entries(colors).filter(([, color]) => typeof color === "string")) as PresentationColors;
