import { isRecord, parseJson } from "@/core/shared/json";
import { withoutKey } from "@/core/shared/records";
import { keyValue } from "@/platform/keyValue";
import { isDraftOf } from "./draftKeys";

/** A text that left for the server and stays in the composer until it is known to have arrived. */
type OpenPhoneSend = { clientMessageId: string; text: string };

const KEY = "ostrel_phone_open_sends";

let sends: Record<string, OpenPhoneSend> = {};
let reading: Promise<void> | undefined;

async function read(): Promise<void> {
  const stored = parseJson(await keyValue.get(KEY).catch(() => null));
  for (const [key, send] of Object.entries(isRecord(stored) ? stored : {})) {
    if (!isRecord(send) || typeof send.clientMessageId !== "string" || typeof send.text !== "string") continue;
    sends = { [key]: { clientMessageId: send.clientMessageId, text: send.text }, ...sends };
  }
}

async function write(next: typeof sends): Promise<void> {
  sends = next;
  await keyValue.set(KEY, JSON.stringify(sends)).catch(() => undefined);
}

/** At most one for each conversation, named by its draft key. They survive a restart, as the drafts do. */
export const openPhoneSends = {
  async get(draftKey: string): Promise<OpenPhoneSend | undefined> {
    await (reading ??= read());
    return sends[draftKey];
  },
  async open(draftKey: string, send: OpenPhoneSend): Promise<void> {
    await (reading ??= read());
    await write({ ...sends, [draftKey]: send });
  },
  async close(draftKey: string, clientMessageId: string): Promise<void> {
    await (reading ??= read());
    if (sends[draftKey]?.clientMessageId === clientMessageId) await write(withoutKey(sends, draftKey));
  },
  async clearOf(userId: string | null): Promise<void> {
    await (reading ??= read());
    await write(Object.fromEntries(Object.entries(sends).filter(([key]) => !isDraftOf(userId, key))));
  },
};
