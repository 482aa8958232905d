/*
 * Holds the type, measures and shadows of this preset, for its other modules to draw on. Outlines
 * are made as shadows without blur, so they take up no room in the layout.
 */
import { Text as NativeText, type BoxShadowValue, type TextProps } from "react-native";
import { penOf } from "./palette";
import type { PresentationAppearance, PresentationEnvironment } from "./types";

export function Text(props: TextProps) {
  // The props come after the limit, so a caller can set a limit of its own.
  return <NativeText maxFontSizeMultiplier={1.3} {...props} />;
}

export const fonts = {
  regular: "Geist_500Medium",
  medium: "Geist_600SemiBold",
  semibold: "Geist_700Bold",
};

export const smallPrintOpacity = 1;

export const defaultAppearance: PresentationAppearance = {
  text: {
    title: { fontFamily: "Geist_700Bold", fontSize: 20, lineHeight: 26 },
    heading: { fontFamily: "Geist_700Bold", fontSize: 17, lineHeight: 24 },
    body: { fontFamily: "Geist_500Medium", fontSize: 15, lineHeight: 23 },
    label: { fontFamily: "Geist_700Bold", fontSize: 15, lineHeight: 22 },
    caption: { fontFamily: "Geist_500Medium", fontSize: 12, lineHeight: 19 },
    numeric: { fontFamily: "Geist_700Bold", fontSize: 30, lineHeight: 36 },
  },
  radius: { surface: 16, control: 12, sheet: 20, dialog: 18 },
  spacing: { page: 20, section: 20, row: 12 },
};

/** A thick outline, and a hard shadow that slipped in the press. */
export function shadowStyle(
  ui: Pick<PresentationEnvironment, "colors" | "colorScheme">,
  kind: "knob" | "accent" | "card" | "float",
): BoxShadowValue[] {
  // With the offset at 0, this is an even outline as wide as the spread. With an offset, it is a
  // hard copy moved right and down.
  const line = (spreadDistance: number, offset = 0, color = penOf(ui.colorScheme)) => ({
    offsetX: offset,
    offsetY: offset,
    blurRadius: 0,
    spreadDistance,
    color,
  });
  const slipped = ui.colorScheme === "dark" ? "#FF4F93" : penOf("light");
  if (kind === "knob") return [line(1.5)];
  // The outline stands first and so lies on top. A card's copy moves by 3 and spreads by 2, so it
  // reaches 5 beyond the box at the lower right.
  return [line(2), line(2, kind === "accent" ? 2 : kind === "float" ? 4 : 3, slipped)];
}
