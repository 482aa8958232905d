import type { ReactNode } from "react";
import { Modal, StyleSheet, type ModalProps } from "react-native";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { ThemeScope, useTheme } from "@/slots/theme";
import { AppFeedbackLayer } from "../feedback";
import { KeyboardAvoidingLayout } from "../keyboard/KeyboardAvoidingLayout";
import { useGuardedChange } from "../touch/TouchGuard";
import { useCountedWindow } from "./openWindows";
import { useFocusReturn } from "./useFocusReturn";

type FeedbackModalProps = ModalProps & {
  children?: ReactNode;
  /** Lays the content out above the keyboard. */
  avoidKeyboard?: boolean;
};

/** A modal window with its own safe area and its own toasts, which would stay hidden behind it otherwise. */
export function FeedbackModal({ avoidKeyboard = false, transparent, children, ...modal }: FeedbackModalProps) {
  const { colors } = useTheme();
  const isOpen = modal.visible !== false;
  useCountedWindow(isOpen);
  useGuardedChange(isOpen);
  useFocusReturn(isOpen);
  const content = <AppFeedbackLayer>{children}</AppFeedbackLayer>;
  return (
    // The modal's own background is white even in the dark scheme, and visible behind the keyboard and while the modal
    // closes.
    <Modal {...modal} transparent>
      <SafeAreaProvider>
        {isOpen && (
          // A window of its own inherits neither gestures nor, in the browser, the colour variables.
          <GestureHandlerRootView style={[styles.fill, !transparent && { backgroundColor: colors.surface }]}>
            <ThemeScope>
              {avoidKeyboard ? <KeyboardAvoidingLayout respectParentHeight>{content}</KeyboardAvoidingLayout> : content}
            </ThemeScope>
          </GestureHandlerRootView>
        )}
      </SafeAreaProvider>
    </Modal>
  );
}

export const KeyboardAwareModal = (props: FeedbackModalProps) => <FeedbackModal avoidKeyboard {...props} />;

const styles = StyleSheet.create({ fill: { flex: 1 } });
