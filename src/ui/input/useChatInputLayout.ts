import { useCallback, useMemo, useState } from "react";
import { useWindowDimensions, type TextInputProps } from "react-native";

type ContentSizeHandler = NonNullable<TextInputProps["onContentSizeChange"]>;

export type ChatInputLayout = {
  /** The height to give the field now. */
  inputHeight: number;
  /** The greatest height of the box around the field. */
  maxContainerHeight: number;
  onContentSizeChange: ContentSizeHandler;
  /** The text is longer than the field may grow. */
  scrollEnabled: boolean;
};

type ChatInputLayoutOptions = {
  minInputHeight?: number;
  /** A share of the window's height by default. */
  maxInputHeight?: number;
  /** When this changes, the height of the last text is forgotten. */
  resetKey?: unknown;
};

/** What the box around the field adds to its height. */
const BOX_PADDING = 14;

/** Lets a field grow with its text up to a limit, from where on it scrolls. */
export function useChatInputLayout(value: string, options: ChatInputLayoutOptions = {}): ChatInputLayout {
  const { minInputHeight = 44, maxInputHeight, resetKey } = options;
  const { height: windowHeight } = useWindowDimensions();
  const [contentHeight, setContentHeight] = useState(0);
  const isEmpty = value === "";
  const [known, setKnown] = useState({ isEmpty, resetKey });
  if (known.isEmpty !== isEmpty || known.resetKey !== resetKey) {
    setKnown({ isEmpty, resetKey });
    // The field shrinks together with the text, not a moment after it.
    if (isEmpty || known.resetKey !== resetKey) setContentHeight(0);
  }

  const onContentSizeChange = useCallback<ContentSizeHandler>(
    ({ nativeEvent }) => setContentHeight(Math.ceil(nativeEvent.contentSize.height)),
    [],
  );
  const maxContainerHeight = maxInputHeight
    ? maxInputHeight + BOX_PADDING
    : Math.max(44 + BOX_PADDING, Math.floor(windowHeight / 4));
  const cap = maxContainerHeight - BOX_PADDING;
  const inputHeight = Math.min(cap, Math.max(minInputHeight, contentHeight));
  const scrollEnabled = contentHeight > cap;
  return useMemo(
    () => ({ inputHeight, maxContainerHeight, onContentSizeChange, scrollEnabled }),
    [inputHeight, maxContainerHeight, onContentSizeChange, scrollEnabled],
  );
}
