/*
 * Gives message bubbles their look in separate pieces: the surface by role, the text style, the
 * inner padding, and a component that puts content on the surface.
 */
import type { ReactNode } from "react";
import { View, type TextStyle, type ViewStyle } from "react-native";
import type { MessageRole, PresentationEnvironment } from "./types";

type Colored = Pick<PresentationEnvironment, "colors">;

export const bubbleVisual = (ui: Colored, role: MessageRole): ViewStyle => ({
  borderRadius: 16,
  backgroundColor: role === "user" ? ui.colors.soft : ui.colors.surfaceRaised,
});

export const bubbleTextStyle = (ui: Colored): TextStyle => ({
  color: ui.colors.ink,
  fontSize: 14,
  lineHeight: 21,
});

/**
 * `Bubble` doesn't apply this padding, and neither does `bubbleVisual`. Content that is drawn
 * inside a frame has to bring it itself.
 */
export const bubbleContentStyle: ViewStyle = {
  paddingHorizontal: 14,
  paddingVertical: 11,
  borderWidth: 0,
  backgroundColor: "transparent",
};

/** With `framed`, this component draws the bubble. Without it, the content brings a bubble of its own. */
export function Bubble(props: { ui: Colored; role: MessageRole; framed: boolean; children?: ReactNode }) {
  if (!props.framed) return props.children;
  return <View style={[bubbleVisual(props.ui, props.role), { maxWidth: "100%" }]}>{props.children}</View>;
}
