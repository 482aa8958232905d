import type { ReactNode, RefObject } from "react";
import type { HostInstance } from "react-native";

export type MessageMenuItem = { label: string; icon?: ReactNode; onPress: () => void };

/**
 * The menu that an anchor asks to open. The object stays the same as long as the anchor exists; its fields are updated.
 */
export type MessageMenuTarget = {
  anchor: RefObject<HostInstance | null>;
  items: MessageMenuItem[];
  accessibilityLabel: string;
  disabled: boolean;
  compact: boolean;
};
