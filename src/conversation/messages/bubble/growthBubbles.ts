import type { ImageSourcePropType, ViewStyle } from "react-native";
import type { ThemeColors } from "@/presentation/theme";

type GrowthBubbleOption = { id: string; palette: string };

/** The bubbles that an account's growth unlocks. No pictures for them are packaged with the app. */
export const growthBubbleOptions: readonly GrowthBubbleOption[] = [];

/** The style of a growth bubble; undefined for every other id. */
export function growthBubble(
  _id: string,
  _colors: ThemeColors,
  _fill: (color: string) => string,
  _role: string,
): ViewStyle | undefined {
  return undefined;
}

/** The picture in the corner of a growth bubble. */
export function growthBubbleStamp(_key: string): ImageSourcePropType | undefined {
  return undefined;
}
