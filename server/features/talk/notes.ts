import { randomUUID } from "node:crypto";
import type { Account } from "../../account";
import { keptWith } from "../../feature";
import { isChinese, titleFrom } from "../../language";
import { mindOf } from "../hippocampus/state";
import { isTold } from "./recall";
import { isAboutThem, understand, type Topic } from "./understand";

/** Topics that a friend would still remember next month. Secrets and crises are left out on purpose. */
const lasting = new Set<Topic>([
  "aboutMe",
  "family",
  "pet",
  "hobby",
  "moved",
  "news",
  "birthday",
  "crush",
  "plans",
  "worry",
  "study",
  "quit",
]);
/** These topics neither end the current memory nor begin a new one. */
const passing = new Set<Topic>(["yes", "laugh", "wow", "fine", "joy", "emoji", "unsure"]);
const SHORTEST = 3;

/** The id of the memory that each conversation is adding to. The key is the conversation's `place`. */
const open = keptWith((_account: Account) => new Map<string, string>());

/**
 * A being keeps what the user tells it as a memory, in the user's own words, named after the person or event that it is
 * about. Later messages without a topic of their own are added to the same memory: "my sister is coming", "she's just
 * had a baby", "a girl, Rosie".
 */
export function takeNote(account: Account, beingId: string, place: string, text: string): void {
  if (account.ledger.find("chats", place)?.memory_level === "off") return;
  const zh = isChinese(text);
  const { topic, isQuestion, values } = understand(text, zh);
  const mind = mindOf(account, beingId);
  const words = zh ? `「${text.trim()}」` : `“${text.trim()}”`;
  const known = mind.entries.find(({ id }) => id === open(account).get(place));
  const isLasting = topic !== undefined && lasting.has(topic) && isTold(text);
  const isSameMatter =
    known && !isQuestion && (!topic || (isLasting && isAboutThem(text))) && [...text.trim()].length > SHORTEST;
  if (isSameMatter) known.content += known.content.includes(words) ? "" : `\n${words}`;
  else if (isLasting) {
    const about = values.who ?? values.event;
    const source = about ? about.replace(/^./u, (letter) => letter.toUpperCase()) : titleFrom(text);
    const id = randomUUID();
    mind.entries = [{ id, kind: "context", content: words, source }, ...mind.entries];
    open(account).set(place, id);
  } else {
    if (topic && !passing.has(topic)) open(account).delete(place);
    return;
  }
  mind.version++;
}
