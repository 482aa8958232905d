/*
 * Puts a working composer and a conversation above a scripted keyboard, with query parameters that
 * choose the conditions. Sending goes through `sendMessage`, which can be slow or refuse, and
 * accepted messages are collected in state. Results leave the page through the DOM: a transparent
 * text lists what was sent, and `CoveredBand` writes the covered height onto the body.
 */
import { useLocalSearchParams } from "expo-router";
import { useContext, useEffect, useRef, useState } from "react";
import { Text, View } from "react-native";
import { useAnimatedReaction } from "react-native-reanimated";
import { ChatKeyboardLayout } from "@/conversation/keyboard";
import { ChatKeyboardContext } from "@/conversation/viewport/chatKeyboardContext";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { keyValue } from "@/platform/keyValue";
import { PresentationScope } from "@/slots/seam";
import { AppFeedbackLayer } from "@/ui/feedback";
import { KeyboardAvoidingLayout } from "@/ui/keyboard";
import { ChatCanvas } from "@/ui/surface";
import { attachments, Conversation, DrawnKeyboard, StagedComposer } from "../../fixtures-data/composer";

/**
 * A conversation above the scripted keyboard. `?keyboard=0` leaves it closed, `?bar=60` puts a bar below the chat,
 * `?fresh=1` keeps the stored draft, `?send=slow|refused` and `?storage=fails` make trouble.
 */
export default function Chat() {
  // All values are strings. `keyboard` and `bar` go through `Number`, because "0" would count as
  // true; for `fresh` and `storage` any non-empty value switches the option on, even "0".
  const { keyboard = "300", bar = "0", fresh, send, storage } = useLocalSearchParams<Record<string, string>>();
  const [sent, setSent] = useState<string[]>([]);
  // The callback that adds attachments to the composer, kept for the slow case only. It stays
  // undefined until the composer has asked for its extra items.
  const late = useRef<(drafts: ChatAttachmentDraft[]) => void>(undefined);
  useEffect(() => {
    if (Number(keyboard)) void scriptedKeyboard.show(Number(keyboard), 0);
    // Replaces the method on the shared object, so every later write through it rejects. There is
    // no cleanup, so the change lasts until the page is reloaded.
    if (storage) keyValue.set = () => Promise.reject(new Error("disk full"));
  }, [keyboard, storage]);

  const sendMessage = async (text: string, files: ChatAttachmentDraft[]) => {
    // A photo that was still being prepared arrives while the message is on its way.
    if (send === "slow") await new Promise((resolve) => setTimeout(resolve, 500));
    // Runs after the wait but before the result is returned, so the new photo reaches the draft
    // while the send is still pending. In the other modes the ref is empty and nothing is called.
    late.current?.([attachments.garden]);
    // False reports a refusal, and the message is left out of the sent list.
    if (send === "refused") return false;
    // Text "Hi" with one file `a.jpg` is recorded as "Hi + a.jpg"; without text the entry starts
    // with " + ".
    setSent((before) => [...before, [text, ...files.map(({ fileName }) => fileName)].join(" + ")]);
    return true;
  };
  return (
    <KeyboardAvoidingLayout>
      <AppFeedbackLayer>
        <PresentationScope pageKind="chat">
          <ChatCanvas>
            <ChatKeyboardLayout
              testID="chat"
              composer={
                <View testID="composer">
                  <StagedComposer
                    draftKey="chat:1:912"
                    draft={fresh ? undefined : "Six it is. I'll put the pot in first,\nand then the"}
                    sendMessage={sendMessage}
                    extraItems={(_imageCount, onSelected) => {
                      // Stored again whenever the items are rendered, so `sendMessage` uses the
                      // latest callback.
                      if (send === "slow") late.current = onSelected;
                      return <Text onPress={() => onSelected([attachments.harbour])}>Pick the harbour</Text>;
                    }}
                  />
                </View>
              }
            >
              <Conversation>
                <CoveredBand />
              </Conversation>
            </ChatKeyboardLayout>
            <View style={{ height: Number(bar) }} />
          </ChatCanvas>
        </PresentationScope>
      </AppFeedbackLayer>
      <DrawnKeyboard />
      <Text testID="sent" style={{ position: "absolute", opacity: 0 }}>
        {sent.join(" | ")}
      </Text>
    </KeyboardAvoidingLayout>
  );
}

/** Shows how much of the message list the composer and the keyboard cover, so that a test can read it. */
function CoveredBand() {
  // Has to be rendered below the provider of this context; elsewhere the inset is undefined and
  // the body would carry the word "undefined".
  const context = useContext(ChatKeyboardContext);
  // Follows the shared value without rendering again. It touches `document`, so it works in a
  // browser only.
  useAnimatedReaction(
    () => context?.bottomInset.value,
    (inset) => (document.body.dataset.covered = String(inset)),
  );
  return null;
}
