/*
 * Draws a round floating button with three stacked downward chevrons, which runs `follow.onPress`
 * when pressed.
 */
import { Pressable } from "react-native";
import Svg, { Path } from "react-native-svg";
import { shadowStyle } from "./appearance";
import type { SlotProps } from "./types";

export function ReturnToLatest(ui: SlotProps<"ReturnToLatest">) {
  // The radius of 22 is half of 44, which makes the button a circle; both numbers must change
  // together. The path repeats one chevron at heights 4, 11 and 18, so the spacing stays at 7.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={ui.follow.label}
      disabled={ui.follow.disabled}
      onPress={ui.follow.onPress}
      style={({ pressed }) => ({
        width: 44,
        height: 44,
        borderRadius: 22,
        borderWidth: 1,
        borderColor: ui.colors.border,
        alignItems: "center",
        justifyContent: "center",
        backgroundColor: pressed ? ui.colors.hover : ui.colors.surfaceRaised,
        boxShadow: shadowStyle(ui, "float"),
      })}
    >
      <Svg width={24} height={28} viewBox="0 0 24 28">
        <Path
          d="M6 4l6 5 6-5M6 11l6 5 6-5M6 18l6 5 6-5"
          fill="none"
          stroke={ui.colors.secondary}
          strokeWidth={1.8}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </Pressable>
  );
}
