import type { Nodes } from "mdast";
import { createContext, memo, useCallback, useContext, useInsertionEffect, useMemo, useRef, useState } from "react";
import type { GestureResponderEvent, TextStyle } from "react-native";
import { useTheme } from "@/slots/theme";
import { Text, type TextProps } from "@/ui/kit";
import { useBubbleTextColor } from "../bubble/bubbleTextColor";
import { SelectableMessageText, type MessageSelectionAction } from "../selection";
import type { ChatFontSizeLevel } from "./fontSize";
import { bubbleMarkdownColors, markdownStyles, type MarkdownElement } from "./markdownStyles";
import { MarkdownView, type MarkdownSettings } from "./MarkdownView";
import { asTyped } from "./parseMarkdown";
import { readMarkdown } from "./readMarkdown";

type MessageMarkdownProps = Pick<
  MarkdownSettings,
  "maxWidth" | "onLinkTouchStart" | "onTextPress" | "selectable" | "trimTrailingParagraphSpacing"
> & {
  text: string;
  fontSizeLevel?: ChatFontSizeLevel;
  compact?: boolean;
  /** The smaller, paler look for a reply's thinking. Links in it don't open. */
  thinking?: boolean;
  /** The text is still arriving. */
  streaming?: boolean;
  /** Additional entries in the menu of a text selection. */
  selectionActions?: MessageSelectionAction[];
  /** Overrides the styles of single elements. Skins use it to restyle a message's text. */
  styles?: Partial<Record<MarkdownElement, TextStyle>>;
};

/** The text of a message. */
export const MessageMarkdown = memo(function MessageMarkdown(props: MessageMarkdownProps) {
  const { text, fontSizeLevel: level = "standard", compact, thinking, streaming = false, styles: overrides } = props;
  const { maxWidth, selectable, trimTrailingParagraphSpacing } = props;
  const onTextPress = useLatestHandler(props.onTextPress);
  const onLinkTouchStart = useLatestHandler(props.onLinkTouchStart);
  const theme = useTheme().colors;
  const bubbleColor = useBubbleTextColor();
  const colors = useMemo(() => bubbleMarkdownColors(theme, bubbleColor), [theme, bubbleColor]);
  const styles = useMemo(
    () => markdownStyles({ colors, level, compact, thinking, overrides }),
    [colors, level, compact, thinking, overrides],
  );
  const settings = useMemo(
    (): MarkdownSettings => ({
      styles,
      Text: selectable || thinking ? SelectableMarkdownText : Text,
      selectable,
      linksOpen: !thinking,
      maxWidth,
      trimTrailingParagraphSpacing,
      onTextPress,
      onLinkTouchStart,
    }),
    [styles, selectable, thinking, maxWidth, trimTrailingParagraphSpacing, onTextPress, onLinkTouchStart],
  );
  const parsed = useParsedMarkdown(text, streaming);
  const blocks = useMemo(
    () => (streaming || !text.trim() || parsed.some(hasText) ? parsed : [asTyped(text)]),
    [parsed, streaming, text],
  );
  return (
    <SelectionActionsContext.Provider value={props.selectionActions}>
      <MarkdownView blocks={blocks} cursorColor={streaming ? colors.accent : undefined} settings={settings} />
    </SelectionActionsContext.Provider>
  );
});

type Handler = (event: GestureResponderEvent) => void;

/** Returns a handler that never changes but calls the latest one, so that a new handler doesn't redraw the text. */
function useLatestHandler(handler: Handler | undefined): Handler | undefined {
  const latest = useRef(handler);
  useInsertionEffect(() => {
    latest.current = handler;
  });
  const call = useCallback<Handler>((event) => latest.current?.(event), []);
  return handler && call;
}

/** Blocks that haven't changed keep their identity when the text grows, so that they aren't drawn again. */
function useParsedMarkdown(text: string, streaming: boolean) {
  const [before, setBefore] = useState(() => readMarkdown(text, streaming));
  if (before.prepared.source === text && before.streaming === streaming) return before.parsed.blocks;
  const next = readMarkdown(text, streaming, before);
  setBefore(next);
  return next.parsed.blocks;
}

/** Whether there is any text to show. A message such as "#" would otherwise be an empty bubble. */
const hasText = (node: Nodes): boolean =>
  "children" in node ? node.children.some(hasText) : "value" in node && node.value.trim() !== "";

// Passed as context instead of with the settings, so that a new list of actions doesn't redraw the text.
const SelectionActionsContext = createContext<MessageSelectionAction[] | undefined>(undefined);

const SelectableMarkdownText = (props: TextProps) => (
  <SelectableMessageText {...props} selectionActions={useContext(SelectionActionsContext)} />
);
