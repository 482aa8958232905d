/*
 * Shows the phone's variant of the composer with a sticker panel as its accessory and a
 * conversation above. The quote isn't handed over directly: an effect writes it to the draft
 * store, and the page reads it back from there. The keyboard comes from the script when the
 * address asks for it.
 */
import { useLocalSearchParams } from "expo-router";
import { useEffect } from "react";
import { View } from "react-native";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { PresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";
import { ChatCanvas } from "@/ui/surface";
import { Conversation, DrawnKeyboard, StagedComposer } from "../../fixtures-data/composer";

const nothing = () => undefined;

/**
 * The effect, the selector and the composer must use the same key, or the quote would be stored
 * under one draft and looked up under another.
 */
const draftKey = "phone:1:7";

/**
 * The phone's composer with a quote, above a panel. The keyboard (`?keyboard=300`) takes the panel's place. `?fresh=1`
 * shows what is stored.
 */
export default function Phone() {
  const { keyboard = "0", fresh } = useLocalSearchParams<{ keyboard?: string; fresh?: string }>();
  // Subscribes to this one quote. On the first render nothing may be stored yet, so the composer
  // gets an empty `quoteText` until the effect has written it.
  const quote = useChatDraftStore((state) => state.quotes[draftKey]);
  useEffect(() => {
    // The default "0" becomes 0 and leaves the keyboard alone; "300" brings it up.
    if (Number(keyboard)) void scriptedKeyboard.show(Number(keyboard), 0);
    // Goes through `getState`, so writing adds no subscription. With `fresh` the store is left as
    // it is, and the page shows whatever quote it already holds.
    if (!fresh) useChatDraftStore.getState().setQuote(draftKey, { text: "明天早上六点提醒我？", role: "user" });
  }, [keyboard, fresh]);
  return (
    <KeyboardAvoidingLayout>
      <PresentationScope pageKind="phone-conversation">
        <ChatCanvas>
          <ChatKeyboardLayout
            composer={
              <View testID="composer">
                <StagedComposer
                  draftKey={draftKey}
                  attachmentsEnabled={false}
                  placeholder="发消息"
                  footerText=""
                  emptyAction={{ label: "Photos", onPress: nothing }}
                  phoneControls={{
                    sticker: { label: "Stickers", keyboard: true, onPress: nothing },
                    quoteLabel: "引用",
                    quoteText: quote?.text ?? "",
                    cancelQuote: { label: "Cancel", onPress: nothing },
                  }}
                />
              </View>
            }
            accessory={<Stickers />}
          >
            <Conversation />
          </ChatKeyboardLayout>
        </ChatCanvas>
      </PresentationScope>
      <DrawnKeyboard />
    </KeyboardAvoidingLayout>
  );
}

function Stickers() {
  const { colors } = useTheme();
  // Two rows fit into the height: 16 + 96 + 12 + 96 + 16 = 236 of 240. Eight tiles make two rows
  // only with at least four in a row, which takes 4 × 80 + 3 × 12 + 32 = 388 points of width.
  return (
    <View style={{ height: 240, flexDirection: "row", flexWrap: "wrap", gap: 12, padding: 16 }}>
      {Array.from({ length: 8 }, (_, sticker) => (
        <View key={sticker} style={{ width: 80, height: 96, borderRadius: 12, backgroundColor: colors.soft }} />
      ))}
    </View>
  );
}
