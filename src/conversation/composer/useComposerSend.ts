import { useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { clearSentDraft, typedBehind, useChatDraftStore } from "@/data/drafts/chatDrafts";
import { systemClock } from "@/platform/clock";
import { isImage, tooManyImagesText, uploadLimits } from "../attachments/uploadLimits";

export type SendMessage = (text: string, attachments: ChatAttachmentDraft[]) => Promise<boolean>;

type ComposerSendProps = {
  draftKey: string;
  canSend: boolean;
  sendMessage: SendMessage;
  onSent: () => void;
};

/** How long an emptied field may still tell of letters typed behind the text that it held. */
const LATE_TYPING_MS = 500;

/** What the field shows of a draft: what is on its way has left it, and typing goes on with the next message. */
const shownOf = (draft: string, sent: string | null) =>
  sent !== null && draft.startsWith(sent) ? typedBehind(sent, draft) : draft;

/** The attachments that wait for the next message, and the way out of the composer for them and the draft. */
export function useComposerSend(props: ComposerSendProps) {
  const latest = useRef(props);
  useLayoutEffect(() => {
    latest.current = props;
  });

  const [attachments, setAttachments] = useState<ChatAttachmentDraft[]>([]);
  const staged = useRef(attachments);
  const change = useCallback((next: ChatAttachmentDraft[]) => {
    staged.current = next;
    setAttachments(next);
  }, []);
  const stage = useCallback((drafts: ChatAttachmentDraft[]) => change([...staged.current, ...drafts]), [change]);
  const unstage = useCallback(
    (drafts: ChatAttachmentDraft[]) => change(staged.current.filter((draft) => !drafts.includes(draft))),
    [change],
  );

  /** The draft on its way out. */
  const [sentDraft, setSentDraft] = useState<string | null>(null);
  const sending = useRef<string | null>(null);
  /** The next message was sent off before the one on its way had left. */
  const [sendsNext, setSendsNext] = useState(false);
  /** The draft that went out last. */
  const lastSent = useRef({ draft: "", at: 0 });

  const send = useCallback(async () => {
    const { draftKey, canSend, sendMessage } = latest.current;
    const { ready, drafts, flush } = useChatDraftStore.getState();
    const draft = drafts[draftKey] ?? "";
    const text = draft.trim();
    if (sending.current !== null) {
      // Two quick taps arrive before anything is drawn anew; a newer text follows by itself.
      if (shownOf(draft, sending.current)) setSendsNext(true);
      return;
    }
    if (!ready || !canSend || !text) return;
    const handedOver = staged.current;
    if (handedOver.filter(isImage).length > uploadLimits().imageCount) {
      showFeedback({ kind: "error", text: tooManyImagesText() });
      return;
    }

    sending.current = draft;
    lastSent.current = { draft, at: systemClock.now() };
    setSentDraft(draft);
    try {
      await flush();
      if (!(await sendMessage(text, handedOver))) return setSendsNext(false);
      clearSentDraft(draftKey, draft);
      lastSent.current = { draft, at: systemClock.now() };
      // Photos still being prepared when the user pressed send arrive meanwhile: they wait for the next message.
      unstage(handedOver);
      latest.current.onSent();
    } catch (failure) {
      setSendsNext(false);
      console.warn("[OstrelComposer] send-failed", failure);
      showFeedback({ kind: "error", text: t("chat.recovery.sendFailed") });
    } finally {
      sending.current = null;
      setSentDraft(null);
    }
  }, [unstage]);

  useEffect(() => {
    if (!sendsNext || sentDraft !== null) return;
    setSendsNext(false);
    void send();
  }, [sendsNext, sentDraft, send]);

  /** What is on its way can't be changed any more: what is typed meanwhile stands behind it in the draft. */
  const changeDraft = useCallback((text: string) => {
    const { drafts, setDraft } = useChatDraftStore.getState();
    const { draftKey } = latest.current;
    const draft = drafts[draftKey] ?? "";
    // A phone's field isn't emptied while a newer letter is under way, and that letter brings the sent text back with it.
    // Where the message failed at once, its text is in the draft again and stays, without the spaces around it.
    const { draft: sent, at } = lastSent.current;
    const isEmptied =
      !shownOf(draft, sending.current).startsWith(sent.trim()) && systemClock.now() - at < LATE_TYPING_MS;
    const isLate = isEmptied && text.startsWith(sent) && (sending.current !== null || text !== sent);
    const typed = isLate ? typedBehind(sent, text) : text;
    const isBehind = sending.current !== null && draft.startsWith(sending.current);
    setDraft(draftKey, isBehind ? `${sending.current}${typed && `\n\n${typed}`}` : typed);
  }, []);

  const stored = useChatDraftStore(({ drafts }) => drafts[props.draftKey] ?? "");
  const draft = shownOf(stored, sentDraft);
  return { attachments, stage, unstage, draft, sending: sentDraft !== null, sendsNext, send, changeDraft };
}
