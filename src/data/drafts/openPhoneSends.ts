import { isRecord, parseJson } from "@/core/shared/json";
import { keyValue } from "@/platform/keyValue";
import { clearSentDraft, useChatDraftStore } from "./chatDrafts";
import { isDraftOf } from "./draftKeys";

/** What the user takes for the same message: the same words, sticker, picture or recording. */
type SentContent = { kind: string; content: string };
/** A message that left for the server and isn't known to have arrived. `draftKey` names its conversation. */
type OpenPhoneSend = SentContent & { draftKey: string; clientMessageId: string };

const KEY = "ostrel_phone_open_sends";
/** What was given up longer ago is meant anew when it is sent again. */
const KEPT = 50;

const isOpenSend = (send: unknown): send is OpenPhoneSend =>
  isRecord(send) &&
  [send.draftKey, send.clientMessageId, send.kind, send.content].every((field) => typeof field === "string");

/** They survive a restart, as the drafts do. */
export function createOpenPhoneSends() {
  let sends: OpenPhoneSend[] | undefined;
  let reading: Promise<OpenPhoneSend[]> | undefined;

  async function readStored(): Promise<OpenPhoneSend[]> {
    const stored = parseJson(await keyValue.get(KEY).catch(() => null));
    return (sends = Array.isArray(stored) ? stored.filter(isOpenSend) : []);
  }
  const read = async () => sends ?? (reading ??= readStored());

  async function change(next: (before: OpenPhoneSend[]) => OpenPhoneSend[]): Promise<void> {
    await read();
    const before = sends!;
    sends = next(before);
    if (sends.length === 0 && before.length === 0) return;
    await keyValue.set(KEY, JSON.stringify(sends)).catch(() => undefined);
  }
  const close = (clientMessageId: string) =>
    change((before) => before.filter((send) => send.clientMessageId !== clientMessageId));

  return {
    open: (send: OpenPhoneSend) =>
      change((before) =>
        [...before.filter((each) => each.clientMessageId !== send.clientMessageId), send].slice(-KEPT),
      ),
    close,

    /** Under which id the same was sent before, if nobody knows what became of it. At once, unless the app has just begun. */
    idOf(draftKey: string, { kind, content }: SentContent): string | undefined | Promise<string | undefined> {
      const find = (open: OpenPhoneSend[]) =>
        open.findLast((send) => send.draftKey === draftKey && send.kind === kind && send.content === content)
          ?.clientMessageId;
      return sends ? find(sends) : read().then(find);
    },

    /** Forgets those that have arrived. Their texts leave the composer, unless they were changed since. */
    async settle(draftKey: string, hasArrived: (send: OpenPhoneSend) => boolean): Promise<void> {
      for (const send of await read()) {
        if (send.draftKey !== draftKey || !hasArrived(send)) continue;
        await close(send.clientMessageId);
        if (send.kind === "text") await takeFromComposer(draftKey, send.content);
      }
    },

    clearOf: (userId: string | null) => change((before) => before.filter((send) => !isDraftOf(userId, send.draftKey))),
  };
}

export const openPhoneSends = createOpenPhoneSends();

async function takeFromComposer(draftKey: string, text: string): Promise<void> {
  await useChatDraftStore.getState().hydrate();
  const draft = useChatDraftStore.getState().drafts[draftKey] ?? "";
  // What was typed meanwhile stands below it.
  if (!`${draft.trim()}\n\n`.startsWith(`${text}\n\n`)) return;
  clearSentDraft(draftKey, draft.slice(0, draft.indexOf(text) + text.length));
}
