import type { ReactNode } from "react";
import { Modal } from "react-native";

/** Covers the whole screen, the system's bars too, and can't be closed. */
export function UpdateWindow({ children }: { children: ReactNode }) {
  return (
    <Modal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={() => undefined}
    >
      {children}
    </Modal>
  );
}
