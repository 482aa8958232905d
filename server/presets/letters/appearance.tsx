/*
 * Sets the type, measures and shadows of this preset. Titles and numbers are in the handwritten
 * font, the rest in the serif one. Bubble.tsx takes its font and its paper edge from here.
 */
import { Text as NativeText, type BoxShadowValue, type TextProps } from "react-native";
import type { PresentationAppearance, PresentationEnvironment } from "./types";

export function Text(props: TextProps) {
  // The user's font scaling is followed up to 1.3 times, unless the caller passes another limit.
  return <NativeText maxFontSizeMultiplier={1.3} {...props} />;
}

const serif = "Newsreader_500Medium";
const hand = "Caveat_600SemiBold";

/**
 * All three weights are the same font, so a change of weight alone doesn't show in this preset.
 */
export const fonts = { regular: serif, medium: serif, semibold: serif };

export const smallPrintOpacity = 1;

export const defaultAppearance: PresentationAppearance = {
  text: {
    // In this font, the last letters reach beyond their box.
    title: { fontFamily: hand, fontSize: 26, lineHeight: 32, paddingRight: 6 },
    heading: { fontFamily: serif, fontSize: 18, lineHeight: 25 },
    body: { fontFamily: serif, fontSize: 16, lineHeight: 25 },
    label: { fontFamily: serif, fontSize: 16, lineHeight: 23 },
    caption: { fontFamily: serif, fontSize: 13, lineHeight: 20 },
    numeric: { fontFamily: hand, fontSize: 36, lineHeight: 42 },
  },
  radius: { surface: 6, control: 5, sheet: 10, dialog: 8 },
  spacing: { page: 22, section: 18, row: 12 },
};

/** A sheet of paper on a desk: a fine edge and a short shadow. */
export function shadowStyle(
  ui: Pick<PresentationEnvironment, "colors" | "colorScheme">,
  kind: "knob" | "accent" | "card" | "float",
): BoxShadowValue[] {
  // The last two digits are the opacity: 80 is about half, 38 about 22 percent.
  const shade = ui.colorScheme === "dark" ? "#00000080" : "#4A3B2238";
  if (kind === "knob" || kind === "accent") return [{ offsetX: 0, offsetY: 1, blurRadius: 3, color: shade }];
  // The first entry is the fine edge, one unit wide and without blur, and lies over the soft
  // shadow. A floating sheet differs from a card only in its blur, 12 instead of 6.
  return [
    { offsetX: 0, offsetY: 0, blurRadius: 0, spreadDistance: 1, color: ui.colors.border },
    { offsetX: 0, offsetY: 3, blurRadius: kind === "float" ? 12 : 6, color: shade },
  ];
}
