/*
 * Draws a message as a rounded bubble in fixed night colours, where just the text colour comes
 * from the palette. One tighter corner tells the speakers apart, at the lower right for the user
 * and at the upper left for the other side.
 */
import type { ReactNode } from "react";
import { View, type TextStyle, type ViewStyle } from "react-native";
import { fonts } from "./appearance";
import type { MessageRole, PresentationEnvironment } from "./types";

/**
 * The colour scheme isn't needed here, as the bubbles look the same in both.
 */
type Colored = Pick<PresentationEnvironment, "colors">;

/** The user speaks by lantern light, the being by moonlight. */
export const bubbleVisual = (_ui: Colored, role: MessageRole): ViewStyle =>
  role === "user"
    ? { borderRadius: 22, borderBottomRightRadius: 6, backgroundColor: "#5A3A38" }
    : {
        borderRadius: 22,
        borderTopLeftRadius: 6,
        backgroundColor: "#1D2B47F0",
        borderWidth: 1,
        borderColor: "#33456A",
      };

export const bubbleTextStyle = (ui: Colored): TextStyle => ({
  color: ui.colors.ink,
  fontFamily: fonts.regular,
  fontSize: 14,
  lineHeight: 21,
});

export const bubbleContentStyle: ViewStyle = {
  paddingHorizontal: 15,
  paddingVertical: 11,
  borderWidth: 0,
  backgroundColor: "transparent",
};

export function Bubble(props: { ui: Colored; role: MessageRole; framed: boolean; children?: ReactNode }) {
  // Unframed content is passed on as it is, without colour or a limit to its width.
  if (!props.framed) return props.children;
  return <View style={[bubbleVisual(props.ui, props.role), { maxWidth: "100%" }]}>{props.children}</View>;
}
