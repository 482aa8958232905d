import { setTimeout as sleep } from "node:timers/promises";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith } from "../../feature";
import type { PhoneMessageRecord } from "../../records";
import { requireBeing } from "../beings";
import { chosenModel } from "../models";
import { countOneMore } from "../notifications";
import { withThought } from "../talk/conversations";
import { payForReply } from "../wallet/balance";
import { putMessage } from "./records";

const READING_MS = 900;
const MS_PER_LETTER = 70;
const SLOWEST_MS = 2_600;

/** What a being writes into the phone in one go. */
export interface PhoneBurst {
  /** In order; "sticker" sends one of the being's own. */
  bubbles: string[];
  /** The being's thought, shown before the first bubble. */
  murmur?: string;
  /** Milliseconds before each bubble; by its length when absent. */
  pace?: number;
}

/** What each being is writing; a new message of the user's makes it begin anew. */
const writing = keptWith((_account: Account) => new Map<string, AbortController>());

/** A being's words as messages. */
export function burstOf(text: string): PhoneBurst {
  const { thought, messages } = withThought(text);
  return { bubbles: messages, murmur: thought };
}

/** What the next bursts of an account's beings will be; when empty, the beings choose. */
export const phoneScripts = keptWith((_account: Account) => [] as PhoneBurst[]);

export const isWriting = (account: Account, beingId: string) => writing(account).has(beingId);

export function stopWriting(account: Account, beingId: string): void {
  writing(account).get(beingId)?.abort();
  writing(account).delete(beingId);
}

/** Ends everything at once, so that nothing outlives the server. */
export function stopPhones(server: Companion): void {
  for (const account of server.accounts.values()) {
    for (const beingId of [...writing(account).keys()]) stopWriting(account, beingId);
  }
}

/** A being writes: it types, murmurs, sends bubble after bubble, and pauses in between as a person does. */
export async function writeBurst(server: Companion, account: Account, beingId: string, burst: PhoneBurst) {
  stopWriting(account, beingId);
  const stop = new AbortController();
  writing(account).set(beingId, stop);
  const requestId = server.newId();
  const states = { typing: `typing-${requestId}`, murmur: `murmur-${requestId}` };
  const tell = (type: string, state_id: string, content: object) =>
    server.tell(account, { type, being_id: beingId, request_id: requestId, state_id, ...content });
  const rest = (ms: number) => sleep(ms, undefined, { signal: stop.signal, ref: false });
  const sent: string[] = [];

  try {
    await rest(burst.pace ?? READING_MS);
    if (burst.murmur) {
      tell("phone_mode_state", states.murmur, { active: true, text: burst.murmur });
      await rest(burst.pace ?? READING_MS * 2);
    }
    for (const [place, bubble] of burst.bubbles.entries()) {
      tell("phone_mode_typing", states.typing, { active: true, sent_message_ids: sent });
      await rest(burst.pace ?? Math.min(SLOWEST_MS, READING_MS + [...bubble].length * MS_PER_LETTER));
      const part = place === 0 ? "" : `:reply:${String(place + 1).padStart(6, "0")}`;
      const record = bubbleOf(account, beingId, `${requestId}${part}`, bubble);
      if (!record) return;
      sent.push(record.id);
      // Sent before the bubble itself: the last bubble ends the typing, the first one ends the murmur.
      const isLast = place === burst.bubbles.length - 1;
      if (isLast) tell("phone_mode_typing", states.typing, { active: false, clear_after_message_id: record.id });
      if (burst.murmur && place === 0) {
        tell("phone_mode_state", states.murmur, { active: false, clear_after_message_id: record.id });
      }
      putMessage(account, record);
      countOneMore(server, account, `being:${beingId}`);
    }
    const model = chosenModel(server, account, requireBeing(account, beingId));
    payForReply(server, account, model, burst.bubbles.join(""));
  } catch (failure) {
    if (!stop.signal.aborted) throw failure;
    tell("phone_mode_typing", states.typing, { active: false });
    tell("phone_mode_state", states.murmur, { active: false });
  } finally {
    if (writing(account).get(beingId) === stop) writing(account).delete(beingId);
  }
}

/** Undefined when the being was deleted meanwhile. */
function bubbleOf(account: Account, being_id: string, id: string, bubble: string): PhoneMessageRecord | undefined {
  if (!account.ledger.find("beings", being_id)) return undefined;
  const common = { id, being_id, version: 1, role: "assistant", created_at: Date.now() } as const;
  if (bubble !== "sticker") return { ...common, kind: "text_message", text: bubble, payload_json: "{}" };
  const own = account.ledger.all("being_stickers").filter((sticker) => sticker.being_id === being_id);
  const sticker = own[own.length > 0 ? Number(BigInt(id.split(":")[0]!) % BigInt(own.length)) : 0];
  if (!sticker) return { ...common, kind: "text_message", text: "☺️", payload_json: "{}" };
  return { ...common, kind: "sticker_message", text: "", payload_json: JSON.stringify({ sticker_id: sticker.id }) };
}
