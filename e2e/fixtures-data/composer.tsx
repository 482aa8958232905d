import { useEffect, useState, type ReactNode } from "react";
import { View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { ChatFileUploadMenuItem } from "@/conversation/attachments/ChatFileUploadMenuItem";
import { ChatComposer, type ChatComposerProps } from "@/conversation/composer";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { scriptedKeyboard } from "@/platform/keyboard.scripted";
import { useKeyboardPosition } from "@/platform/keyboardMotion";
import { Presentation, usePresentationEnvironment } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { beings, messages } from "./people";
import { messageData } from "./slotStates";

declare global {
  /** The keyboard of the gallery's pages, for tests to move. */
  var keyboard: typeof scriptedKeyboard;
}
globalThis.keyboard = scriptedKeyboard;

const attachment = (fileName: string, mimeType: string, uri = ""): ChatAttachmentDraft => ({
  clientAttachmentId: fileName,
  fileName,
  mimeType,
  size: 1000,
  content: "",
  uri,
});

export const attachments = {
  harbour: attachment("harbour at dusk.jpg", "image/jpeg", beings.mira.portrait.uri),
  ridge: attachment("IMG_2041.HEIC", "image/heic", beings.lin.portrait.uri),
  garden: attachment("花园.png", "image/png", beings.aurelia.portrait.uri),
  letter: attachment("给妈妈的生日信（第三稿）.docx", "application/msword"),
  notes: attachment("README", "text/plain"),
};

type StagedProps = Partial<ChatComposerProps> & {
  draft?: string;
  staged?: ChatAttachmentDraft[];
  menuOpen?: boolean;
};

/** A composer in a state that a user would have to type and pick their way to. */
export function StagedComposer({ draft, staged = [], menuOpen = false, ...props }: StagedProps) {
  const [open, setOpen] = useState(menuOpen || staged.length > 0);
  const draftKey = props.draftKey ?? `gallery:${draft}`;
  useEffect(() => {
    if (draft !== undefined) useChatDraftStore.getState().setDraft(draftKey, draft);
  }, [draftKey, draft]);
  return (
    <ChatComposer
      canSend
      activeUserId="1"
      sendMessage={async () => true}
      showStopReply={false}
      canStopReply={false}
      stopPending={false}
      stopReply={async () => true}
      failedDraft=""
      onFailedDraftConsumed={() => undefined}
      attachmentsEnabled
      attachmentMenuOpen={open}
      onAttachmentMenuOpenChange={setOpen}
      extraItems={(imageCount, onSelected) =>
        staged.length > 0 && imageCount === 0 ? (
          <Pick attachments={staged} onSelected={onSelected} />
        ) : (
          <ChatFileUploadMenuItem disabled={false} imageCount={imageCount} onAttachmentsSelected={onSelected} />
        )
      }
      {...props}
      draftKey={draftKey}
    />
  );
}

function Pick(props: { attachments: ChatAttachmentDraft[]; onSelected: (drafts: ChatAttachmentDraft[]) => void }) {
  useEffect(() => props.onSelected(props.attachments), []); // eslint-disable-line react-hooks/exhaustive-deps
  return null;
}

/** The end of a conversation, as it lies behind the composer. */
export function Conversation({ children }: { children?: ReactNode }) {
  const ui = usePresentationEnvironment();
  return (
    <View style={{ flex: 1, gap: 18, padding: 16 }}>
      {messages.map((message) => (
        <View
          key={message.text}
          style={message.role === "user" && { flexDirection: "row", justifyContent: "flex-end", gap: 8 }}
        >
          <Presentation name="Message" data={messageData(ui, message)} />
        </View>
      ))}
      {children}
    </View>
  );
}

/** The scripted keyboard, drawn: it covers what a phone's would. */
export function DrawnKeyboard() {
  const { colors } = useTheme();
  const { offset } = useKeyboardPosition();
  const height = useAnimatedStyle(() => ({ height: -offset.value }));
  const keys = { flex: 1, borderRadius: 6, backgroundColor: colors.surfaceRaised };
  return (
    <Animated.View
      pointerEvents="none"
      style={[
        { position: "absolute", left: 0, right: 0, bottom: 0, overflow: "hidden", backgroundColor: colors.border },
        height,
      ]}
    >
      <View style={{ height: 300, gap: 10, paddingTop: 10, paddingBottom: 40, paddingHorizontal: 4 }}>
        {[10, 9, 7, 3].map((count) => (
          <View key={count} style={{ flex: 1, flexDirection: "row", gap: 6, paddingHorizontal: (10 - count) * 5 }}>
            {Array.from({ length: count }, (_, key) => (
              <View key={key} style={keys} />
            ))}
          </View>
        ))}
      </View>
    </Animated.View>
  );
}
