import { PhoneStickerProvider } from "@/conversation/stickers";
import { useAppStore } from "@/session/store";
import { AppStack } from "./AppStack";

/** A phone conversation with the pages that belong to it; they share the user's own stickers. */
export function PhoneConversationLayout() {
  const userId = useAppStore((state) => state.userId);
  return (
    <PhoneStickerProvider key={userId}>
      <AppStack />
    </PhoneStickerProvider>
  );
}
