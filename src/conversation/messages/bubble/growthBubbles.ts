import type { ViewStyle } from "react-native";
import { growthPalettes, type ThemeColors } from "@/slots/theme/colors";
import { packagedGrowthAssets } from "@/ui/growth/catalog";

/** The bubbles that an account's growth unlocks, each with the name of its palette. */
export const growthBubbleOptions: readonly { id: string; palette: string }[] = packagedGrowthAssets.filter(
  ({ kind }) => kind === "bubble",
);

/** A word in the bubble's key names its shape; `tail` is the corner at the speaker's side. The first match holds. */
const shapes: [keyword: RegExp, radius: number, tail: number, besides?: ViewStyle][] = [
  [/cloud|mist/, 28, 14],
  [/note|fold|page/, 8, 2, { borderStyle: "dashed" }],
  [/ticket/, 10, 10, { borderLeftWidth: 3, borderRightWidth: 3 }],
  [/bookmark|green/, 12, 2, { borderTopWidth: 2 }],
  [/envelope/, 6, 18],
  [/moon|evening/, 22, 4, { borderWidth: 1.5 }],
  [/(?:)/, 18, 5],
];

/** Below this sum of its red, green and blue a surface counts as dark. */
const DARK_BELOW = 384;

/** The style of a growth bubble, with room for its stamp at the bottom; undefined for every other id. */
export function growthBubble(
  id: string,
  colors: Pick<ThemeColors, "surface">,
  fill: (color: string) => string,
  role: string,
): ViewStyle | undefined {
  const option = growthBubbleOptions.find((bubble) => bubble.id === id);
  if (!option) return undefined;
  const palette = growthPalettes[option.palette as keyof typeof growthPalettes];
  const look = isDark(colors.surface) ? palette.dark : palette.light;
  const [, borderRadius, tail, besides] = shapes.find(([keyword]) => keyword.test(id))!;
  return {
    backgroundColor: fill(look.fill),
    borderColor: look.border,
    borderWidth: 1,
    borderRadius,
    [role === "user" ? "borderBottomRightRadius" : "borderBottomLeftRadius"]: tail,
    paddingBottom: 32,
    ...besides,
  };
}

function isDark(surface: string): boolean {
  const color = Number.parseInt(surface.slice(1), 16);
  return (color >> 16) + ((color >> 8) & 0xff) + (color & 0xff) < DARK_BELOW;
}
