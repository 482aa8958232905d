/*
 * Draws a message as a slip of paper with almost square corners. Its edge and shadow come from the
 * "card" shadow, not from a border. The user's own messages also get an airmail strip along the
 * bottom.
 */
import type { ReactNode } from "react";
import { View, type TextStyle, type ViewStyle } from "react-native";
import Svg, { Defs, Path, Pattern, Rect } from "react-native-svg";
import { fonts, shadowStyle } from "./appearance";
import type { MessageRole, PresentationEnvironment } from "./types";

type Colored = Pick<PresentationEnvironment, "colors" | "colorScheme">;

/**
 * The assistant's paper follows the palette, while the user's has a fixed colour for each scheme.
 */
export const bubbleVisual = (ui: Colored, role: MessageRole): ViewStyle => ({
  borderRadius: 3,
  backgroundColor: role === "assistant" ? ui.colors.surfaceRaised : ui.colorScheme === "dark" ? "#2C3640" : "#E9EFF2",
  boxShadow: shadowStyle(ui, "card"),
});

export const bubbleTextStyle = (ui: Colored): TextStyle => ({
  color: ui.colors.ink,
  fontFamily: fonts.regular,
  fontSize: 15.5,
  lineHeight: 23,
});

export const bubbleContentStyle: ViewStyle = {
  paddingHorizontal: 15,
  paddingTop: 11,
  paddingBottom: 12,
  borderWidth: 0,
  backgroundColor: "transparent",
};

/** The red and blue edge of an airmail envelope. */
function AirmailEdge() {
  // Each tile of 28 holds a red and a blue stripe, both 7 wide and 14 apart. The gaps are 7 as
  // well, also from one tile to the next, so the strip repeats without a seam.
  return (
    <Svg width="100%" height={5} style={{ position: "absolute", left: 0, bottom: 0, pointerEvents: "none" }}>
      <Defs>
        <Pattern id="letters-airmail" width="28" height="5" patternUnits="userSpaceOnUse">
          <Path d="M2 5 5 0h7l-3 5Z" fill="#B9483A" />
          <Path d="M16 5l3-5h7l-3 5Z" fill="#44719B" />
        </Pattern>
      </Defs>
      <Rect width="100%" height="5" fill="url(#letters-airmail)" />
    </Svg>
  );
}

export function Bubble(props: { ui: Colored; role: MessageRole; framed: boolean; children?: ReactNode }) {
  if (!props.framed) return props.children;
  // The padding of 5 equals the strip's height and keeps the content above it. The hidden overflow
  // cuts the strip to the rounded corners.
  const posted = props.role === "user";
  return (
    <View
      style={[
        bubbleVisual(props.ui, props.role),
        { maxWidth: "100%", overflow: "hidden" },
        posted && { paddingBottom: 5 },
      ]}
    >
      {props.children}
      {posted ? <AirmailEdge /> : null}
    </View>
  );
}
