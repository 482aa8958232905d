import { Fragment, isValidElement, type ReactNode } from "react";
import { StyleSheet, type StyleProp, type TextStyle } from "react-native";

/** A piece of text in one style, with what the system's font size makes of that style's sizes. */
export type MessageSelectionRun = { text: string; style: TextStyle; fontScale: number };

/** A text and the texts nested in it, flat, as the selection view lays them out. */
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
