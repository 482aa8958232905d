import { Fragment, isValidElement, type ReactNode } from "react";
import { StyleSheet, type StyleProp, type TextStyle } from "react-native";

/** A piece of text in one style. `fontScale` is the factor by which the system scales its font size. */
export type MessageSelectionRun = { text: string; style: TextStyle; fontScale: number };

/** A text with its nested texts as a flat list, as the selection view needs it. */
export function messageSelectionDocument(
  children: ReactNode,
  styles: StyleProp<TextStyle>,
  fontScale: number,
): MessageSelectionRun[] {
  const style = StyleSheet.flatten(styles) ?? {};
  if (typeof children === "string" || typeof children === "number") {
    return children === "" ? [] : [{ text: String(children), style, fontScale }];
  }
  if (Array.isArray(children)) {
    return children.flatMap((child: ReactNode) => messageSelectionDocument(child, style, fontScale));
  }
  if (!isValidElement<{ children?: ReactNode; style?: StyleProp<TextStyle> }>(children)) return [];
  const own = children.type === Fragment ? undefined : children.props.style;
  return messageSelectionDocument(children.props.children, [style, own], fontScale);
}
