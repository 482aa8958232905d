import type { ComponentProps } from "react";
import { Text as NativeText, TextInput as NativeTextInput } from "react-native";

/** Texts grow with the system's font size up to here; beyond it fixed heights would cut them. */
export const MAX_FONT_SCALE = 1.3;

export type TextProps = ComponentProps<typeof NativeText>;
export type TextInputProps = ComponentProps<typeof NativeTextInput>;

export const Text = (props: TextProps) => <NativeText maxFontSizeMultiplier={MAX_FONT_SCALE} {...props} />;

export const TextInput = (props: TextInputProps) => (
  <NativeTextInput maxFontSizeMultiplier={MAX_FONT_SCALE} {...props} />
);
