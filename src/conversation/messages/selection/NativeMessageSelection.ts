import type { ComponentType } from "react";
import type { NativeSyntheticEvent, StyleProp, ViewStyle } from "react-native";
import type { MessageSelectionRun } from "./messageSelectionDocument";

export type NativeMessageSelectionProps = {
  style: StyleProp<ViewStyle>;
  /** From the view's edge to the text, so that the handles at the text's ends have room. */
  selectionInset: number;
  runs: MessageSelectionRun[];
  /** Alpha first. */
  selectionColor: string;
  copyLabel: string;
  actions: { id: string; label: string }[];
  onDismiss: () => void;
  onAction: (event: NativeSyntheticEvent<{ id: string }>) => void;
};

/** The view that selects text with the message's own actions in its menu. Builds without one select as the system does. */
export const NativeMessageSelection: ComponentType<NativeMessageSelectionProps> | undefined = undefined;

export const supportsNativeMessageSelection = Boolean(NativeMessageSelection);
