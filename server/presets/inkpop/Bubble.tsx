/*
 * Draws a message as an outlined box with a small tail under it. Box and tail take their fill from
 * fillOf and their line from penOf, which lets them look like one shape.
 */
import type { ReactNode } from "react";
import { View, type TextStyle, type ViewStyle } from "react-native";
import Svg, { Path } from "react-native-svg";
import { fonts } from "./appearance";
import { penOf } from "./palette";
import type { MessageRole, PresentationEnvironment } from "./types";

type Colored = Pick<PresentationEnvironment, "colors" | "colorScheme">;

/**
 * Shared by box and tail: a different fill in one of them would show as a seam where they meet.
 */
const fillOf = (ui: Colored, role: MessageRole) =>
  role === "assistant" ? ui.colors.surfaceRaised : ui.colorScheme === "dark" ? "#17486B" : "#A5ECF7";

export const bubbleVisual = (ui: Colored, role: MessageRole): ViewStyle => ({
  borderRadius: 18,
  borderWidth: 2,
  borderColor: penOf(ui.colorScheme),
  backgroundColor: fillOf(ui, role),
});

export const bubbleTextStyle = (ui: Colored): TextStyle => ({
  color: ui.colors.ink,
  fontFamily: fonts.regular,
  fontSize: 14,
  lineHeight: 21,
});

export const bubbleContentStyle: ViewStyle = {
  paddingHorizontal: 14,
  paddingVertical: 10,
  borderWidth: 0,
  backgroundColor: "transparent",
};

/** Points to the speaker. */
function Tail(props: { ui: Colored; role: MessageRole }) {
  // The tail starts 2 above the box's lower edge, the width of its border. Its fill hides the
  // border there, and the stroke leaves the top open, so the box seems to run into the tail. For
  // the user it is mirrored and stands at the right.
  const fromUser = props.role === "user";
  return (
    <Svg
      width={20}
      height={14}
      viewBox="0 0 20 14"
      style={[
        { position: "absolute", bottom: -12, pointerEvents: "none" },
        fromUser ? { right: 18, transform: [{ scaleX: -1 }] } : { left: 18 },
      ]}
    >
      <Path d="M2 0 0 13 17 0" fill={fillOf(props.ui, props.role)} />
      <Path
        d="M3 1 1 12 16 1"
        fill="none"
        stroke={penOf(props.ui.colorScheme)}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

export function Bubble(props: { ui: Colored; role: MessageRole; framed: boolean; children?: ReactNode }) {
  // Unframed content gets neither box nor tail, nor the margin that makes room for the tail.
  if (!props.framed) return props.children;
  return (
    <View style={{ maxWidth: "100%", marginBottom: 10 }}>
      <View style={bubbleVisual(props.ui, props.role)}>{props.children}</View>
      <Tail ui={props.ui} role={props.role} />
    </View>
  );
}
