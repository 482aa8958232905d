import { createContext, useContext } from "react";
import { bubbleAppearanceColors } from "@/slots/theme/colors";
import type { BubblePreferences } from "./bubblePreferences";

export const BubbleTextColorContext = createContext<string | undefined>(undefined);

/** The colour that the bubble around gives its texts; undefined leaves them in the theme's colours. */
export const useBubbleTextColor = () => useContext(BubbleTextColorContext);

export function bubbleTextColor({ text, customTextColor }: BubblePreferences): string | undefined {
  const { darkText, lightText } = bubbleAppearanceColors;
  return { theme: undefined, dark: darkText, light: lightText, custom: customTextColor }[text];
}
