import type { ReactNode, RefObject } from "react";
import type { HostInstance } from "react-native";

export type MessageMenuItem = { label: string; icon?: ReactNode; onPress: () => void };

/** What an anchor asks to open. It stays one object for the anchor's life, and its fields follow the anchor. */
export type MessageMenuTarget = {
  anchor: RefObject<HostInstance | null>;
  items: MessageMenuItem[];
  accessibilityLabel: string;
  disabled: boolean;
  compact: boolean;
};
