/*
 * Wraps every message page of this folder in the providers for font size, recall display, bubble
 * preferences and accessibility, so the pages need not add them.
 */
import { Slot } from "expo-router";
import {
  BubbleAccessibilityProvider,
  BubblePreferencesProvider,
  ChatFontSizeProvider,
  RecallDisplayProvider,
} from "@/conversation/messages";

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
