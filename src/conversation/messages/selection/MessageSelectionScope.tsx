import { useCallback, useContext, useEffect, useMemo, useRef, useState, type ReactNode } from "react";
import { Platform, StyleSheet, View, type ViewStyle } from "react-native";
import { useScreenReader } from "@/core/shared/accessibilitySettings";
import { useTheme, withAlpha } from "@/slots/theme";
import { MessageSelectionContext, MessageViewportSelection } from "./contexts";

type MessageSelectionScopeProps = {
  /** False where a double tap opens a menu, because the system would also select a word. */
  selectable?: boolean;
  children?: ReactNode;
};

/** Surrounds one message, and tells its bubble and the list when text in it is selected or pressed. */
export function MessageSelectionScope({ selectable = true, children }: MessageSelectionScopeProps) {
  const [active, change] = useState(false);
  const [pressed, press] = useState(false);
  const [token] = useState<object>(() => ({}));
  const report = useContext(MessageViewportSelection);
  useEffect(() => {
    report(token, active);
    return () => report(token, false);
  }, [report, token, active]);
  // On Android, screen readers stop at a text that can be selected instead of at its message, and the text swallows
  // their presses. The message's actions would be out of reach.
  const isHeard = useScreenReader() && Platform.OS !== "web";
  const value = useMemo(
    () => ({ selectable: selectable && !isHeard, active, change, pressed, press }),
    [selectable, isHeard, active, pressed],
  );
  return <MessageSelectionContext.Provider value={value}>{children}</MessageSelectionContext.Provider>;
}

/** Highlights the whole message while a finger rests on a part of it. */
export function useMessagePressFeedback() {
  const { press: show } = useContext(MessageSelectionContext);
  const pressing = useRef(false);
  const mark = useCallback(
    (next: boolean) => {
      pressing.current = next;
      show?.(next);
    },
    [show],
  );
  useEffect(() => () => void (pressing.current && mark(false)), [mark]);
  return useMemo(() => ({ press: () => mark(true), release: () => mark(false) }), [mark]);
}

type MessageSelectionOutlineProps = {
  active?: boolean;
  highlighted?: boolean;
  /**
   * Style whose corners the outline follows. Without it the text has no bubble, and the outline keeps some distance.
   */
  shape?: ViewStyle;
  /** Draws the outline inside the bubble, for a skin's bubble whose corners are unknown. */
  inset?: boolean;
};

export function MessageSelectionOutline({ active, highlighted, shape, inset }: MessageSelectionOutlineProps) {
  const { colors } = useTheme();
  const scope = useContext(MessageSelectionContext);
  const selecting = active || scope.active;
  if (!selecting && !highlighted && !scope.pressed) return null;
  const look: ViewStyle = selecting
    ? { borderWidth: 1, borderColor: withAlpha(colors.secondary, 0.65) }
    : { backgroundColor: colors.messageMenu.bubbleOverlay };
  const name = selecting
    ? "message-selection-outline"
    : highlighted
      ? "message-selected-feedback"
      : "message-press-feedback";
  return (
    <View
      testID={name}
      accessible={false}
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, shape ? (inset ? withinBubble : cornersOf(shape)) : aroundText, look]}
    />
  );
}

// At the bottom, the last paragraph already adds some distance.
const aroundText: ViewStyle = { top: -4, right: -10, bottom: 4, left: -10, borderRadius: 16 };

const withinBubble: ViewStyle = { top: 3, right: 3, bottom: 3, left: 3, borderRadius: 14 };

const cornersOf = (shape: ViewStyle): ViewStyle => ({
  borderRadius: shape.borderRadius ?? 16,
  borderTopLeftRadius: shape.borderTopLeftRadius,
  borderTopRightRadius: shape.borderTopRightRadius,
  borderBottomLeftRadius: shape.borderBottomLeftRadius,
  borderBottomRightRadius: shape.borderBottomRightRadius,
});
