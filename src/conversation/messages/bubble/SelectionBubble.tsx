import { useContext, type ReactNode } from "react";
import { Pressable, StyleSheet, type StyleProp, type ViewStyle } from "react-native";
import { MessageSelectionOutline, useMessagePressFeedback } from "../selection";
import { MessageSelectionContext } from "../selection/contexts";
import { BubbleSurface } from "./BubbleSurface";

type SelectionBubbleProps = {
  /** A skin draws the bubble: the user's own preferences stay out of it. */
  custom: boolean;
  highlighted?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress?: () => void;
  /** This isn't a child, because the slot that places the bubble replaces the children. */
  decoration?: ReactNode;
  children?: ReactNode;
};

/** The pressable body of a message, which shows that it is pressed, chosen or being selected. */
export function SelectionBubble({ custom, highlighted, style, onPress, decoration, children }: SelectionBubbleProps) {
  const { active } = useContext(MessageSelectionContext);
  const { press, release } = useMessagePressFeedback();
  const tap = () => {
    release();
    onPress?.();
  };
  const shape = style ? (StyleSheet.flatten(style) ?? undefined) : undefined;
  const touch = { onPressIn: press, onPressOut: release, onPress: onPress && !active ? tap : undefined };
  const content = (
    <>
      {/* The outline lies behind the text, because it would dim the text otherwise. */}
      <MessageSelectionOutline highlighted={highlighted} shape={shape} inset={custom} />
      {children}
      {decoration}
    </>
  );
  if (!custom) {
    return (
      <BubbleSurface style={style} {...touch}>
        {content}
      </BubbleSurface>
    );
  }
  return (
    <Pressable accessible={false} disabled={!touch.onPress} style={style} {...touch}>
      {content}
    </Pressable>
  );
}
