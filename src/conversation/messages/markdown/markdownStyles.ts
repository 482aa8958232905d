import type { TextStyle } from "react-native";
import { bubbleAppearanceColors, type ThemeColors } from "@/slots/theme/colors";
import { scaleFontSize, type ChatFontSizeLevel } from "./fontSize";

type MarkdownColors = Pick<ThemeColors, "ink" | "soft" | "accent" | "border" | "secondary">;

export type MarkdownElement = keyof ReturnType<typeof createMarkdownStyles>;
export type MarkdownStyles = Record<MarkdownElement, TextStyle>;

/** The colours of a text whose bubble has a text colour of its own. */
export function bubbleMarkdownColors(colors: MarkdownColors, textColor: string | undefined): MarkdownColors {
  if (!textColor) return colors;
  const { lightText, lightTextSurface, lightTextAccent, darkTextSurface, darkTextAccent } = bubbleAppearanceColors;
  const light = textColor === lightText;
  return {
    ...colors,
    ink: textColor,
    soft: light ? lightTextSurface : darkTextSurface,
    accent: light ? lightTextAccent : darkTextAccent,
  };
}

const sized = (level: ChatFontSizeLevel, fontSize: number, lineHeight: number) => ({
  fontSize: scaleFontSize(fontSize, level),
  lineHeight: scaleFontSize(lineHeight, level),
});

function createMarkdownStyles(colors: MarkdownColors, level: ChatFontSizeLevel) {
  const { ink, soft, accent, border } = colors;
  const heading = (fontSize: number, lineHeight: number, marginTop: number, marginBottom: number): TextStyle => ({
    ...sized(level, fontSize, lineHeight),
    fontWeight: "600",
    marginTop,
    marginBottom,
  });
  const text = (style: TextStyle) => style;
  return {
    body: text({ ...sized(level, 15, 23), color: ink, flexShrink: 1, width: "100%" }),
    heading1: heading(21, 28, 4, 8),
    heading2: heading(19, 26, 4, 8),
    heading3: heading(17, 24, 3, 6),
    heading4: heading(16, 23, 3, 5),
    heading5: heading(15, 22, 2, 4),
    heading6: heading(15, 22, 2, 4),
    paragraph: text({ marginTop: 0, marginBottom: 10, width: "100%" }),
    strong: text({ fontWeight: "600" }),
    em: text({ fontStyle: "italic" }),
    s: text({ textDecorationLine: "line-through" }),
    link: text({ color: accent, textDecorationLine: "underline" }),
    blockquote: text({
      backgroundColor: soft,
      borderColor: border,
      borderLeftWidth: 3,
      marginLeft: 0,
      paddingHorizontal: 10,
    }),
    code_inline: text({
      backgroundColor: soft,
      borderColor: border,
      borderWidth: 1,
      borderRadius: 4,
      paddingHorizontal: 4,
    }),
    fence: text({ backgroundColor: soft, borderColor: border, maxWidth: "100%" }),
    fence_code: text({ backgroundColor: soft, padding: 10, maxWidth: "100%" }),
    fence_token: text({ ...sized(level, 13, 19), color: ink }),
    hr: text({ backgroundColor: border, height: 1, marginVertical: 6 }),
    table: text({ borderColor: border, maxWidth: "100%" }),
    tr: text({ borderColor: border }),
    th: text({ padding: 5 }),
    td: text({ padding: 5 }),
  };
}

const heavy = ["strong", "heading1", "heading2", "heading3", "heading4", "heading5", "heading6"] as const;

type StyleChoice = {
  colors: MarkdownColors;
  level: ChatFontSizeLevel;
  compact?: boolean;
  thinking?: boolean;
  /** Overrides the styles. Their font sizes are scaled in the same way. */
  overrides?: Partial<Record<MarkdownElement, TextStyle>>;
};

export function markdownStyles({ colors, level, compact, thinking, overrides = {} }: StyleChoice): MarkdownStyles {
  const styles: MarkdownStyles = createMarkdownStyles(colors, level);
  const change = (element: MarkdownElement, style: TextStyle) => {
    styles[element] = { ...styles[element], ...style };
  };
  // A skin's font has a single weight, and the system makes it bold. The app's own font has a separate family for each
  // weight.
  if (!overrides.body?.fontFamily) {
    change("body", { fontFamily: "Geist_400Regular" });
    for (const element of heavy) change(element, { fontFamily: "Geist_600SemiBold", fontWeight: "normal" });
  }
  if (thinking) {
    change("body", { ...sized(level, 13, 20), color: colors.secondary });
    change("heading1", sized(level, 17, 23));
    change("heading2", sized(level, 16, 22));
    change("heading3", sized(level, 15, 21));
    change("paragraph", { marginBottom: 8 });
  } else if (compact) {
    change("body", { fontSize: 14, lineHeight: 21 });
    change("paragraph", { marginBottom: 0 });
  }
  for (const [element, style] of Object.entries(overrides) as [MarkdownElement, TextStyle][]) {
    const { fontSize, lineHeight } = style;
    change(element, {
      ...style,
      ...(fontSize !== undefined && { fontSize: scaleFontSize(fontSize, level) }),
      ...(lineHeight !== undefined && { lineHeight: scaleFontSize(lineHeight, level) }),
    });
  }
  return styles;
}

const textProperties = new Set([
  "color",
  "fontFamily",
  "fontSize",
  "fontStyle",
  "fontWeight",
  "letterSpacing",
  "lineHeight",
  "textAlign",
  "textDecorationLine",
  "textTransform",
]);

/** The text properties of a style, which nested texts inherit. */
export const textPart = (style: TextStyle): TextStyle => pick(style, (property) => textProperties.has(property));

/** The properties of a style that affect the element's own box. */
export const viewPart = (style: TextStyle): TextStyle => pick(style, (property) => !textProperties.has(property));

const pick = (style: TextStyle, wanted: (property: string) => boolean): TextStyle =>
  Object.fromEntries(Object.entries(style).filter(([property]) => wanted(property)));

/** The room between two paragraphs. */
export function paragraphSpacing({ margin, marginVertical, marginTop, marginBottom }: TextStyle): number {
  const size = (value: unknown) => (typeof value === "number" ? value : 0);
  return Math.max(0, size(marginBottom ?? marginVertical ?? margin) + size(marginTop ?? marginVertical ?? margin));
}
