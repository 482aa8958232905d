import { Slot } from "expo-router";
import {
  BubbleAccessibilityProvider,
  BubblePreferencesProvider,
  ChatFontSizeProvider,
  RecallDisplayProvider,
} from "@/messages";

export default function MessagesLayout() {
  return (
    <ChatFontSizeProvider>
      <RecallDisplayProvider>
        <BubblePreferencesProvider>
          <BubbleAccessibilityProvider>
            <Slot />
          </BubbleAccessibilityProvider>
        </BubblePreferencesProvider>
      </RecallDisplayProvider>
    </ChatFontSizeProvider>
  );
}
