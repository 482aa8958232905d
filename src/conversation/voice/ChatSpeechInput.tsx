import { useState, type ReactElement } from "react";
import { useClientSettings } from "@/core/settings/clientSettings";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import { hasChatVoiceReceipt, waitForChatVoiceReceipt } from "@/data/realtime/voiceReceipts";
import { toBase64 } from "@/platform/crypto";
import { useScreenFocused } from "@/slots/seam";
import { AppFeedback } from "@/ui/feedback";
import type { ChatTextInputProps } from "@/ui/input";
import { SpeechInput } from "./SpeechInput";
import { useVoicePlayback } from "./voicePlayback";

type ChatSpeechInputProps = {
  beingId: string;
  draftKey: string;
  active: boolean;
  disabled: boolean;
  onStart: () => void;
  /** Resolves with true once the message has been sent. */
  onSend: (text: string, attachments: ChatAttachmentDraft[]) => Promise<boolean>;
  /** The composer's text input. */
  children: ReactElement<ChatTextInputProps>;
};

/**
 * The recording's id is also used for the attachment and the message. So the stored message proves that the recording
 * has arrived.
 */
const voiceDraft = ({ id, audio, mimeType, durationMs }: PendingVoice): ChatAttachmentDraft => ({
  clientAttachmentId: id,
  fileName: `voice-${id}.m4a`,
  mimeType,
  durationMs,
  size: audio.length,
  content: toBase64(audio),
  uri: "",
});

/** A chat's text input, which also sends voice messages. */
export function ChatSpeechInput({ onStart, onSend, children, ...conversation }: ChatSpeechInputProps) {
  const isEnabled = useClientSettings(({ values }) => values.speech?.chatAsrEnabled ?? false);
  const focused = useScreenFocused();
  const playback = useVoicePlayback();
  const [error, setError] = useState("");
  const { beingId, active } = conversation;

  async function deliver(voice: PendingVoice, signal: AbortSignal): Promise<boolean> {
    if (await hasChatVoiceReceipt(voice.id)) return true;
    if (signal.aborted || !(await onSend("", [voiceDraft(voice)]))) return false;
    await waitForChatVoiceReceipt(voice.id, signal);
    return true;
  }

  return (
    <>
      <SpeechInput
        {...conversation}
        mode="chat"
        // Only made inactive, never removed: without it React would create a new text input, which closes the keyboard
        // while the user is typing.
        active={isEnabled && active && focused && beingId !== ""}
        onStart={() => {
          setError("");
          playback?.stop();
          onStart();
        }}
        isAccepted={({ id }) => hasChatVoiceReceipt(id)}
        whenAccepted={({ id }, signal) => waitForChatVoiceReceipt(id, signal)}
        onAudio={deliver}
        onError={setError}
      >
        {children}
      </SpeechInput>
      <AppFeedback message={error} onDismiss={() => setError("")} />
    </>
  );
}
