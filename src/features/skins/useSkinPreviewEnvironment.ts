/*
 * Builds a text from the window, insets, theme colors, language, font settings and transparency
 * setting, so that two environments can be compared as plain strings. The colors come from the
 * base theme, so the worn skin's own changes don't alter the text.
 */
import { PixelRatio, useWindowDimensions } from "react-native";
import { useBubblePreferences, useChatFontSize, useReducedTransparency } from "@/conversation/messages";
import { useTranslation } from "@/core/i18n";
import { useAppStore } from "@/session/store";
import type { PreviewViewport } from "@/skins/previews/scenes";
import { useInsets } from "@/slots/seam";
import { useBaseTheme } from "./useBaseTheme";

/**
 * Everything on this device that affects a skin's pictures, as one text. When the text changes, new pictures are
 * needed.
 */
export function useSkinPreviewEnvironment(skinId: string, viewport?: PreviewViewport): string {
  const window = useWindowDimensions();
  const insets = useInsets();
  const { colors } = useBaseTheme();
  const { language } = useTranslation();
  const { level } = useChatFontSize();
  const { preferences } = useBubblePreferences();
  const bubbleSkin = useAppStore((state) => state.me?.chatBubbleSkin ?? "");
  const isTransparencyReduced = useReducedTransparency();
  // A given viewport replaces the window's size, and its safe area, if set, the insets. Pixel and
  // font scale still come from the device.
  const { width, height } = viewport ?? window;
  // The order of the entries is part of the text: moving or adding one changes it for every skin.
  return JSON.stringify([
    { width, height, scale: PixelRatio.get(), fontScale: window.fontScale },
    viewport?.safeArea ?? insets,
    colors,
    language,
    level,
    skinId === "system" ? [bubbleSkin, preferences] : null,
    isTransparencyReduced,
  ]);
}
