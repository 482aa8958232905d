import { Text as NativeText, type BoxShadowValue, type TextProps } from "react-native";
import type { PartialAppearance, PresentationAppearance, PresentationEnvironment } from "./types";

/** Every text of the look: it grows with the system's font size as far as the shapes around it have room. */
export function Text(props: TextProps) {
  return <NativeText maxFontSizeMultiplier={1.3} {...props} />;
}

/** The fonts of texts that have no text role. */
export const fonts = {
  regular: "Geist_400Regular",
  medium: "Geist_500Medium",
  semibold: "Geist_600SemiBold",
};

/** The opacity of the small print under a composer. */
export const smallPrintOpacity = 0.7;

export const defaultAppearance: PresentationAppearance = {
  text: {
    title: { fontFamily: "Geist_500Medium", fontSize: 17, lineHeight: 24 },
    heading: { fontFamily: "Geist_600SemiBold", fontSize: 16, lineHeight: 24 },
    body: { fontFamily: "Geist_400Regular", fontSize: 15, lineHeight: 24 },
    label: { fontFamily: "Geist_500Medium", fontSize: 15, lineHeight: 22 },
    caption: { fontFamily: "Geist_400Regular", fontSize: 12, lineHeight: 20 },
    numeric: { fontFamily: "Newsreader_500Medium", fontSize: 28, lineHeight: 34 },
  },
  radius: { surface: 22, control: 14, sheet: 24, dialog: 24 },
  spacing: { page: 20, section: 16, row: 12 },
};

export function resolveAppearance(changes?: PartialAppearance): PresentationAppearance {
  const { text, radius, spacing } = defaultAppearance;
  return {
    text: {
      title: { ...text.title, ...changes?.text?.title },
      heading: { ...text.heading, ...changes?.text?.heading },
      body: { ...text.body, ...changes?.text?.body },
      label: { ...text.label, ...changes?.text?.label },
      caption: { ...text.caption, ...changes?.text?.caption },
      numeric: { ...text.numeric, ...changes?.text?.numeric },
    },
    radius: { ...radius, ...changes?.radius },
    spacing: { ...spacing, ...changes?.spacing },
  };
}

/** A colour of the theme at a lower opacity; one that isn't plain "#rrggbb" stays as it is. */
const faded = (color: string, opacity: number) =>
  /^#[0-9a-f]{6}$/i.test(color)
    ? color +
      Math.round(opacity * 255)
        .toString(16)
        .padStart(2, "0")
    : color;

export type ShadowKind = "knob" | "accent" | "card" | "float";

export function shadowStyle(
  ui: Pick<PresentationEnvironment, "colors" | "colorScheme">,
  kind: ShadowKind,
): BoxShadowValue[] {
  const { shadow, ink, accentSolid } = ui.colors;
  const dark = ui.colorScheme === "dark";
  if (kind === "knob") return [{ offsetX: 0, offsetY: 1, blurRadius: 3, color: faded(shadow, 0.18) }];
  if (kind === "accent") {
    const color = faded(accentSolid, dark ? 0.4 : 0.45);
    return [{ offsetX: 0, offsetY: 6, blurRadius: 14, spreadDistance: -6, color }];
  }
  // Shadows don't show on dark pages: a thin bright ring lifts the surface there instead.
  const ring = { offsetX: 0, offsetY: 0, blurRadius: 0, spreadDistance: 1, color: faded(ink, 0.06) };
  if (kind === "card") {
    return [
      dark ? ring : { offsetX: 0, offsetY: 1, blurRadius: 2, color: faded(shadow, 0.04) },
      { offsetX: 0, offsetY: 10, blurRadius: 28, spreadDistance: -16, color: faded(shadow, dark ? 0.7 : 0.15) },
    ];
  }
  return [
    dark ? ring : { offsetX: 0, offsetY: 2, blurRadius: 6, color: faded(shadow, 0.05) },
    { offsetX: 0, offsetY: 16, blurRadius: 36, spreadDistance: -14, color: faded(shadow, dark ? 0.8 : 0.2) },
  ];
}
