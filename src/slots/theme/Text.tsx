import type { ComponentProps } from "react";
import { Text as NativeText, TextInput as NativeTextInput } from "react-native";

/** Texts grow with the system's font size up to here; beyond it fixed heights would cut them. */
export const MAX_FONT_SCALE = 1.3;

export type TextProps = ComponentProps<typeof NativeText>;
export type TextInputProps = ComponentProps<typeof NativeTextInput>;

export function Text({ "aria-live": live, ...props }: TextProps) {
  // Unlike its views, React Native's texts don't know "aria-live".
  const announced = live && { accessibilityLiveRegion: live === "off" ? ("none" as const) : live };
  return <NativeText maxFontSizeMultiplier={MAX_FONT_SCALE} {...announced} {...props} />;
}

const inBrowsers = {
  // The box around an input shows its focus; browsers would draw a second frame.
  outlineWidth: 0,
  outlineStyle: "solid",
  // Unlike React Native's other views, the browser's input has no place of its own, and backgrounds cover its placeholder.
  position: "relative",
  // Fields of several lines would carry a handle in their corner.
  resize: "none",
} as const;

export const TextInput = ({ style, ...input }: TextInputProps) => (
  <NativeTextInput
    maxFontSizeMultiplier={MAX_FONT_SCALE}
    // Android would paint the handles in the pale colour of the selection.
    selectionHandleColor={input.cursorColor}
    style={[inBrowsers, style]}
    {...input}
  />
);
