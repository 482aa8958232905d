/*
 * Runs the background editor against a sample chat, with a thumbnail that shows the same picture
 * in small. The confirmed draft is the single source for the chat, the thumbnail, the surface
 * transparency and the editor's next start, so one confirmation changes them together. Whether
 * there is a background at all is kept apart in `removed`.
 */
import { useLocalSearchParams } from "expo-router";
import { useState } from "react";
import { View } from "react-native";
import { BeingChatBackgroundEditor } from "@/beings/background/BeingChatBackgroundEditor";
import { BeingChatBackground } from "@/conversation/background";
import type { ChatBackgroundDraft } from "@/session/account/imageEdits";
import { ProductButton, ProductText } from "@/ui/kit";
import { ChatSurfaceProvider } from "@/ui/surface";
import { aPicture } from "../../fixtures-data/pictures";
import { SampleConversation } from "../../sampleMessages";

const WIDTH = 1600;
const HEIGHT = 1200;

/**
 * The editor of a chat's background. The chat and the thumbnail behind it show what was confirmed. With `?empty=1`,
 * there is no background yet.
 */
export default function Background() {
  const [open, setOpen] = useState(true);
  const { empty } = useLocalSearchParams<{ empty?: string }>();
  // Read once, when the page mounts. Any non-empty value counts, so `empty=0` starts without a
  // background too.
  const [removed, setRemoved] = useState(Boolean(empty));
  // The function form creates the picture on the first render only. The focal point 0.5, 0.5 is
  // the middle of the image. The draft exists even with `empty`, but `removed` keeps it from being
  // shown.
  const [draft, setDraft] = useState<ChatBackgroundDraft>(() => ({
    uri: aPicture(WIDTH, HEIGHT),
    mimeType: "image/jpeg",
    content: new Uint8Array(),
    width: WIDTH,
    height: HEIGHT,
    focalX: 0.5,
    focalY: 0.5,
    zoom: 1,
    surfaceTransparency: 0.35,
  }));
  const image = { previewUri: draft.uri, imageWidth: draft.width, imageHeight: draft.height };
  const { focalX, focalY, zoom } = draft;
  // Focus and zoom go unchanged to both the full view and the thumbnail; each has its own size to
  // fit them into.
  const place = { focalX, focalY, zoom };
  return (
    <ChatSurfaceProvider enabled={!removed} transparency={draft.surfaceTransparency}>
      <SampleConversation
        background={
          !removed && (
            <View testID="chat" style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0 }}>
              <BeingChatBackground {...image} {...place} freezeOnKeyboard />
            </View>
          )
        }
        messages={[
          { role: "user", text: "Is this the view from your window?" },
          { role: "assistant", text: "It's the one you told me about in **May**." },
        ]}
      >
        <View style={{ flexDirection: "row", gap: 16, alignItems: "flex-end", marginTop: 24 }}>
          {!removed && (
            <View testID="thumbnail" style={{ width: 78, height: 168.8, borderRadius: 14, overflow: "hidden" }}>
              <BeingChatBackground {...image} {...place} overlay={false} />
            </View>
          )}
          <ProductButton label="Open" action={{ onPress: () => setOpen(true) }} />
          <ProductText testID="result">{removed ? "removed" : `${draft.width} × ${draft.height}`}</ProductText>
        </View>
      </SampleConversation>
      <BeingChatBackgroundEditor
        visible={open}
        initialDraft={removed ? null : draft}
        hasBackground={!removed}
        onClose={() => setOpen(false)}
        onConfirm={(edit) => {
          // An edit is either a new draft or an object with a `remove` key, and the presence of
          // the key decides, not its value. Confirming a draft therefore also brings a removed
          // background back.
          setRemoved("remove" in edit);
          // A removal carries no picture, so the old draft stays in state. It isn't shown, and the
          // editor gets null instead of it when opened again.
          if (!("remove" in edit)) setDraft(edit);
        }}
      />
    </ChatSurfaceProvider>
  );
}
