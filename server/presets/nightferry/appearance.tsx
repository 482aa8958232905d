/*
 * Sets the type, measures and shadows of this preset. Titles, headings and numbers are in a serif
 * font and running text in a plain one. The shadow colours are fixed, whatever the scheme.
 */
import { Text as NativeText, type BoxShadowValue, type TextProps } from "react-native";
import type { PresentationAppearance, PresentationEnvironment } from "./types";

export function Text(props: TextProps) {
  // Text grows with the user's setting up to 1.3 times. A limit among the props replaces this one,
  // because they are spread after it.
  return <NativeText maxFontSizeMultiplier={1.3} {...props} />;
}

export const fonts = {
  regular: "Geist_400Regular",
  medium: "Geist_500Medium",
  semibold: "Geist_600SemiBold",
};

export const smallPrintOpacity = 1;

export const defaultAppearance: PresentationAppearance = {
  text: {
    title: { fontFamily: "Newsreader_500Medium", fontSize: 20, lineHeight: 26 },
    heading: { fontFamily: "Newsreader_500Medium", fontSize: 18, lineHeight: 25 },
    body: { fontFamily: "Geist_400Regular", fontSize: 15, lineHeight: 24 },
    label: { fontFamily: "Geist_500Medium", fontSize: 15, lineHeight: 22 },
    caption: { fontFamily: "Geist_400Regular", fontSize: 12, lineHeight: 20 },
    numeric: { fontFamily: "Newsreader_500Medium", fontSize: 30, lineHeight: 36 },
  },
  radius: { surface: 26, control: 18, sheet: 30, dialog: 28 },
  spacing: { page: 20, section: 18, row: 12 },
};

/** Things float on dark water: a rim of moonlight above, and the lantern's glow around what matters. */
export function shadowStyle(
  _ui: Pick<PresentationEnvironment, "colors" | "colorScheme">,
  kind: "knob" | "accent" | "card" | "float",
): BoxShadowValue[] {
  if (kind === "knob") return [{ offsetX: 0, offsetY: 1, blurRadius: 3, color: "#00000080" }];
  // Without an offset, the blur spreads evenly to all sides and reads as a glow, not as a shadow.
  if (kind === "accent") return [{ offsetX: 0, offsetY: 0, blurRadius: 18, color: "#F7B98580" }];
  // The rim is a faint line one unit wide, at about 12 percent opacity, and lies over the dark
  // shadow. For "float" that shadow falls lower and wider, 14 and 34 instead of 8 and 22.
  return [
    { offsetX: 0, offsetY: 0, blurRadius: 0, spreadDistance: 1, color: "#9FB6E01F" },
    { offsetX: 0, offsetY: kind === "float" ? 14 : 8, blurRadius: kind === "float" ? 34 : 22, color: "#02050C99" },
  ];
}
