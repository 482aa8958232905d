import { setTimeout as sleep } from "node:timers/promises";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { beingStickers, stickers, stickerType } from "../../demo/stickers";
import { characterCard, stories } from "../../demo/stories";
import { keptWith } from "../../feature";
import type { BeingRecord } from "../../records";
import { createBeing, isAssistant, whenChosen } from "../beings";
import { countOneMore } from "../notifications";
import { addCard } from "../roleplay/theater";
import { addSticker } from "../stickers";
import { beginIn, greetingOf, thoughtOf } from "../talk/conversations";
import { phoneMessagesOf } from "./records";
import { burstOf, isWriting, writeBurst } from "./writing";

/**
 * Something that happens by itself, this many seconds after the account's first connection: a being writes, or a new
 * being asks to become a friend.
 */
export type PhoneEvent = { afterSeconds: number } & (
  { beingId: string; lines: string[] } | { stranger: { name: string; description: string } }
);

const plans = keptWith((_account: Account) => ({ events: [] as PhoneEvent[], begun: false }));

export const planPhoneLife = (account: Account, events: PhoneEvent[]) => void plans(account).events.push(...events);

/** Does something after this many seconds, unless the user has turned off messages that beings begin. */
function later(account: Account, seconds: number, happen: () => unknown): void {
  void sleep(seconds * 1000, undefined, { ref: false }).then(() => {
    if (!account.isDeleted && !account.user.proactive_messages_disabled) return happen();
  });
}

/** Starts the planned events at the first connection: before that, nobody could read the messages. */
export function beginPhoneLife(server: Companion, account: Account): void {
  const plan = plans(account);
  if (plan.begun) return;
  plan.begun = plan.events.length > 0;
  for (const event of plan.events) {
    later(account, event.afterSeconds, () =>
      "lines" in event
        ? writeBurst(server, account, event.beingId, burstOf(beginIn(account, event.beingId, event.lines)))
        : askToBeFriends(server, account, event.stranger),
    );
  }
}

/**
 * Seconds until beings write first: a greeting, the assistant's greeting, then a thought, which waits for a pause in
 * the conversation. `pace` can make the bubbles come faster.
 */
const usual = { greeting: 8, assistant: 35, thought: 240, pause: 45, pace: undefined as number | undefined };
const newcomers = keptWith((_server: Companion) => ({ times: undefined as typeof usual | undefined }));

/** From now on, beings write first to new users, and each new being to the user who has chosen it. */
export function welcome(server: Companion, given: Partial<typeof usual> = {}): void {
  const times = { ...usual, ...given };
  newcomers(server).times = times;
  whenChosen(server).tell = (account, beingId) => {
    giveStickers(server, account, beingStickers, beingId);
    later(account, times.greeting / 2, () => writeFirst(server, account, beingId));
  };
}

function giveStickers(server: Companion, account: Account, pictures: Buffer[], beingId = ""): void {
  for (const picture of pictures) addSticker(account, beingId, `sticker-${server.newId()}`, stickerType, picture);
}

/** The being that writes first to a new user: the one that the app shows first. */
function firstBeing({ ledger, user }: Account): BeingRecord | undefined {
  const beings = ledger.all("beings").filter(({ phone_friend_status }) => phone_friend_status === "friend");
  return user.minor_mode_enabled
    ? beings.find(({ source_type }) => source_type === "minor_mode")
    : beings.find(({ is_current }) => is_current);
}

/** Called when a user has finished onboarding: gives them stories and stickers, and lets beings write first. */
export function welcomeTo(server: Companion, account: Account): void {
  const { times } = newcomers(server);
  const plan = plans(account);
  if (!times || plan.begun) return;
  plan.begun = true;
  const language = account.language.startsWith("zh") ? "zh" : "en";
  for (const story of stories) addCard({ server, account }, Buffer.from(characterCard(story, language), "base64"));
  giveStickers(server, account, stickers);
  for (const { id } of account.ledger.all("beings")) giveStickers(server, account, beingStickers, id);
  later(account, times.greeting, () => {
    const being = firstBeing(account);
    if (being) writeFirst(server, account, being.id);
  });
  later(account, times.assistant, () => {
    const assistant = account.ledger.all("beings").find(isAssistant);
    if (assistant && !account.user.minor_mode_enabled) writeFirst(server, account, assistant.id);
  });
  later(account, times.thought, () => thinkOfThem(server, account, times));
}

/** Lets a being greet the user, unless their conversation has already begun. */
function writeFirst(server: Companion, account: Account, beingId: string): void {
  const hasBegun = phoneMessagesOf(account, beingId).length > 0 || isWriting(account, beingId);
  if (hasBegun || !account.ledger.find("beings", beingId)) return;
  void writeBurst(server, account, beingId, {
    ...burstOf(greetingOf(account, beingId)),
    pace: newcomers(server).times?.pace,
  });
}

/** Lets the being that the user wrote to last come back to the conversation, but only after a pause. */
function thinkOfThem(server: Companion, account: Account, times: typeof usual): void {
  const { pause, pace } = times;
  const messages = account.ledger
    .all("phone_mode_messages")
    .toSorted((one, other) => one.created_at - other.created_at);
  const beingId = messages.findLast(({ role }) => role === "user")?.being_id ?? firstBeing(account)?.id;
  if (!beingId) return;
  const isBusy = isWriting(account, beingId) || Date.now() - (messages.at(-1)?.created_at ?? 0) < pause * 1000;
  if (isBusy) return later(account, pause / 3, () => thinkOfThem(server, account, times));
  void writeBurst(server, account, beingId, { ...burstOf(thoughtOf(account, beingId)), pace });
}

/** A new being stands among the contacts, and can be written to once the user has accepted it. */
export function askToBeFriends(server: Companion, account: Account, being: { name: string; description?: string }) {
  const current = account.ledger.all("beings").find(({ is_current }) => is_current);
  const { id, name } = createBeing(server, account, { ...being, phone_friend_status: "pending" });
  account.change((write) => {
    // `createBeing` has made the new being the current one, but the user hasn't chosen it yet.
    const created = account.ledger.find("beings", id)!;
    write.put("beings", { ...created, is_current: false });
    if (current) write.put("beings", { ...current, is_current: true });
    write.put("phone_mode_messages", {
      id: `friend_request:${id}`,
      being_id: id,
      kind: "friend_request",
      version: 1,
      role: "assistant",
      text: "",
      payload_json: JSON.stringify({ being_name: name }),
      created_at: Date.now(),
    });
  });
  countOneMore(server, account, `being:${id}`);
  return id;
}
