import { useEffect, useState, type ReactElement, type ReactNode, type Ref } from "react";
import { StyleSheet, useWindowDimensions, View, type TextStyle } from "react-native";
import { useTranslation } from "@/core/i18n";
import { uiRuntime } from "@/slots/seam/runtimes";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { MAX_FONT_SCALE, Text, type TextInputProps } from "@/slots/theme/Text";
import { KeyboardChatTextInput, type ChatTextInputHandle } from "./KeyboardChatTextInput";
import type { ChatInputLayout } from "./useChatInputLayout";

export type ChatTextInputProps = Omit<TextInputProps, "ref" | "multiline" | "value"> & {
  value: string;
  /** Greets with the brand's logo while the field is empty, and says what it takes: text, or voice too. */
  brandPlaceholder?: "text" | "voice";
  inputLayout?: ChatInputLayout;
  inputRef?: Ref<ChatTextInputHandle>;
  /** Wraps the native field. */
  renderNativeInput?: (input: ReactElement) => ReactNode;
};

/** The text of a composer's field. */
export const chatComposerInputStyle = {
  minWidth: 0,
  outlineWidth: 0,
  fontSize: 14,
  lineHeight: 20,
  paddingVertical: 10,
  paddingHorizontal: 0,
} as const satisfies TextStyle;

/** A text field that grows with its text. While it has the focus, no other skin is applied. */
export function ChatTextInput(props: ChatTextInputProps) {
  const { brandPlaceholder, inputLayout, inputRef, renderNativeInput, onFocus, onBlur, ...field } = props;
  const { t } = useTranslation();
  const { colors } = useTheme();
  const [focused, setFocused] = useState(false);
  const [lockOwner] = useState(() => ({}));
  useEffect(() => () => uiRuntime.setInteractionLock(lockOwner, false), [lockOwner]);

  const placeholder = brandPlaceholder ? t(placeholderKey(brandPlaceholder, focused)) : props.placeholder;
  const showsBrand = Boolean(brandPlaceholder && placeholder) && props.value === "" && !focused;
  const input = (
    <KeyboardChatTextInput
      selectionColor={colors.selection}
      // Phones would draw the cursor and the selection handles as pale as the selection.
      cursorColor={colors.accent}
      selectionHandleColor={colors.accent}
      textAlignVertical="top"
      {...field}
      ref={inputRef}
      multiline
      placeholder={showsBrand ? undefined : placeholder}
      accessibilityLabel={props.accessibilityLabel ?? (showsBrand ? placeholder : undefined)}
      scrollEnabled={inputLayout ? inputLayout.scrollEnabled : props.scrollEnabled}
      style={[inputLayout && { height: inputLayout.inputHeight }, props.style]}
      onContentSizeChange={(event) => {
        inputLayout?.onContentSizeChange(event);
        props.onContentSizeChange?.(event);
      }}
      onFocus={(event) => {
        uiRuntime.setInteractionLock(lockOwner, true);
        setFocused(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        uiRuntime.setInteractionLock(lockOwner, false);
        setFocused(false);
        onBlur?.(event);
      }}
    />
  );
  return (
    <>
      {renderNativeInput ? renderNativeInput(input) : input}
      {showsBrand && <BrandPlaceholder {...props} placeholder={placeholder} />}
    </>
  );
}

function placeholderKey(kind: "text" | "voice", focused: boolean): string {
  if (focused) return "chat.editingComposerPlaceholder";
  return kind === "voice" ? "chat.voiceComposerPlaceholder" : "chat.composerPlaceholder";
}

function BrandPlaceholder({ placeholder, placeholderTextColor, className, style }: ChatTextInputProps) {
  const { width, fontScale } = useWindowDimensions();
  const size = brandLogoSize(width, fontScale);
  return (
    <View style={[styles.brand, { gap: Math.round(size / 5) }]} pointerEvents="none" aria-hidden>
      <OstrelLogo size={size} />
      <Text
        numberOfLines={1}
        importantForAccessibility="no"
        className={className}
        style={[style, styles.brandText, { color: placeholderTextColor }]}
      >
        {placeholder}
      </Text>
    </View>
  );
}

export function brandLogoSize(windowWidth: number, fontScale = 1): number {
  return Math.round(Math.min(32, Math.max(22, 0.062 * windowWidth) * Math.min(fontScale || 1, MAX_FONT_SCALE)));
}

const styles = StyleSheet.create({
  brand: { position: "absolute", top: 0, left: 0, right: 0, flexDirection: "row", alignItems: "center" },
  brandText: { flex: 1 },
});
