import { memo, type ReactElement } from "react";
import { StyleSheet, View } from "react-native";
import { ChatFileUploadMenuItem } from "@/conversation/attachments/ChatFileUploadMenuItem";
import { ChatComposer, useReturnedAttachments, type ChatComposerProps } from "@/conversation/composer";
import { ChatSpeechInput } from "@/conversation/voice";
import { useTranslation } from "@/core/i18n";
import { useHasLasted } from "@/core/shared/useHasLasted";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { Presentation } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import type { ChatTextInputProps } from "@/ui/input";
import { goOnTyping } from "../home/typing";

/** The notice about a pending message appears only after this time, since most messages arrive sooner. */
const QUIET_SEND_MS = 1500;

type ChatComposerAreaProps = Required<
  Pick<
    ChatComposerProps,
    | "draftKey"
    | "canSend"
    | "sendMessage"
    | "showStopReply"
    | "canStopReply"
    | "stopPending"
    | "stopReply"
    | "failedDraft"
    | "onFailedDraftConsumed"
    | "attachmentsEnabled"
    | "attachmentMenuOpen"
    | "onAttachmentMenuOpenChange"
  >
> & { activeUserId: string; beingId: string };

/** Everything below the messages. Memoized, so that it isn't redrawn for each piece of a reply. */
export const ChatComposerArea = memo(function ChatComposerArea(props: ChatComposerAreaProps) {
  const { draftKey, activeUserId, beingId, canSend, attachmentsEnabled, sendMessage } = props;
  const openRequestId = useChatDraftStore(({ pending }) => pending[draftKey]?.requestId);
  const { send, stageRef } = useReturnedAttachments(draftKey, sendMessage);
  return (
    <>
      {openRequestId && <UnconfirmedSendNotice key={openRequestId} />}
      <ChatComposer
        {...props}
        key={draftKey}
        sendMessage={send}
        stageRef={stageRef}
        uiEditable
        inputRef={canSend ? undefined : goOnTyping}
        allowDraftEditing={activeUserId !== ""}
        renderInput={(input) => (
          <ChatSpeechInput
            beingId={beingId}
            draftKey={draftKey}
            active={activeUserId !== "" && attachmentsEnabled}
            disabled={!canSend}
            onStart={() => props.onAttachmentMenuOpenChange(false)}
            onSend={sendMessage}
          >
            {input as ReactElement<ChatTextInputProps>}
          </ChatSpeechInput>
        )}
        extraItems={(imageCount, onSelected) => (
          <ChatFileUploadMenuItem disabled={!canSend} imageCount={imageCount} onAttachmentsSelected={onSelected} />
        )}
      />
    </>
  );
});

function UnconfirmedSendNotice() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (!useHasLasted(QUIET_SEND_MS)) return null;
  const text = t("chat.recovery.waiting");
  return (
    <View pointerEvents="none" style={[styles.notice, { backgroundColor: colors.surface }]}>
      <Presentation name="Notice" data={{ kind: "recovery", text, fill: "transparent", hasBackground: false }} />
    </View>
  );
}

const styles = StyleSheet.create({
  // Lies over the space below the last message, so that the messages don't move when it appears and disappears.
  notice: { position: "absolute", bottom: "100%", alignSelf: "center", borderRadius: 13 },
});
