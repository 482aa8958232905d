import type { ReactNode } from "react";
import { Modal } from "react-native";
import { ThemeScope } from "@/slots/theme";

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
      {/* In the browser, a window of its own doesn't inherit the colour variables. */}
      <ThemeScope>{children}</ThemeScope>
    </Modal>
  );
}
