import type { ComponentProps } from "react";
import { Text as NativeText, TextInput as NativeTextInput } from "react-native";

/** Texts grow with the system's font size up to here; beyond it fixed heights would cut them. */
export const MAX_FONT_SCALE = 1.3;

export type TextProps = ComponentProps<typeof NativeText>;
export type TextInputProps = ComponentProps<typeof NativeTextInput>;

export function Text({ "aria-live": chosen, ...props }: TextProps) {
  // Browsers read every alert aloud; Android only says "alert" when the user comes across it.
  const live = chosen ?? ([props.role, props.accessibilityRole].includes("alert") ? "polite" : undefined);
  // Unlike its views, React Native's texts don't know "aria-live".
  const announced = live && { accessibilityLiveRegion: live === "off" ? ("none" as const) : live };
  return <NativeText maxFontSizeMultiplier={MAX_FONT_SCALE} {...announced} {...props} />;
}

const inBrowsers = {
  // The box around an input shows its focus; browsers would draw a second frame.
  outlineWidth: 0,
  outlineStyle: "solid",
  // In the browser, an input isn't positioned like React Native's other views. Without this, backgrounds would cover
  // its placeholder.
  position: "relative",
  // Without this, browsers show a handle in the corner of fields with several lines.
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
