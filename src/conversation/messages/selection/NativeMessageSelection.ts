import type { ComponentType } from "react";
import type { NativeSyntheticEvent, StyleProp, ViewStyle } from "react-native";
import type { MessageSelectionRun } from "./messageSelectionDocument";

export type NativeMessageSelectionProps = {
  style: StyleProp<ViewStyle>;
  /** Distance between the view's edge and the text, which leaves room for the selection handles. */
  selectionInset: number;
  runs: MessageSelectionRun[];
  /** In the format #AARRGGBB. */
  selectionColor: string;
  copyLabel: string;
  actions: { id: string; label: string }[];
  onDismiss: () => void;
  onAction: (event: NativeSyntheticEvent<{ id: string }>) => void;
};

/**
 * The native view that selects text and shows the message's actions in its menu. If a build doesn't have it, the
 * system's own selection is used.
 */
export const NativeMessageSelection: ComponentType<NativeMessageSelectionProps> | undefined = undefined;

export const supportsNativeMessageSelection = Boolean(NativeMessageSelection);
