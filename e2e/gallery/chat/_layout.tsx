/*
 * Wraps each chat page of the gallery in the gesture root, the message display providers, the
 * keyboard layout and the feedback layer. The page itself is rendered by `Slot` in the innermost
 * place, so it can read all of these contexts.
 */
import { Slot } from "expo-router";
import { GestureHandlerRootView } from "react-native-gesture-handler";
import {
  BubbleAccessibilityProvider,
  BubblePreferencesProvider,
  ChatFontSizeProvider,
  RecallDisplayProvider,
} from "@/conversation/messages";
import { AppFeedbackLayer } from "@/ui/feedback";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";

/** What surrounds every screen of the app, as far as a chat needs it. */
export default function ChatLayout() {
  // Gesture detectors need the root view as an ancestor, hence its outermost place; `flex: 1`
  // gives it the full height to pass on.
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <ChatFontSizeProvider>
        <RecallDisplayProvider>
          <BubblePreferencesProvider>
            <BubbleAccessibilityProvider>
              <KeyboardAvoidingLayout>
                <AppFeedbackLayer>
                  <Slot />
                </AppFeedbackLayer>
              </KeyboardAvoidingLayout>
            </BubbleAccessibilityProvider>
          </BubblePreferencesProvider>
        </RecallDisplayProvider>
      </ChatFontSizeProvider>
    </GestureHandlerRootView>
  );
}
