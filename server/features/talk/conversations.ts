import type { Account } from "../../account";
import { keptWith } from "../../feature";
import { isAssistant, requireBeing, voiceNames } from "../beings";
import { personaOf } from "../hippocampus/state";
import { takeNote } from "./notes";
import type { Voice } from "./voice";
import { voices } from "./voices";
import { answer, begin, greet, newCourse, think, type Course, type Said, type Scene } from ".";

/** The state of each conversation. The key is a long chat's id, or for the phone the being's id. */
const courses = keptWith((_account: Account) => new Map<string, { now: Course; before: Course }>());

const voiceOf = (account: Account, beingId: string): Voice =>
  voices[voiceNames(account).get(beingId) ?? ""] ??
  (isAssistant(requireBeing(account, beingId)) ? voices.ostrel! : voices.lumi!);

/** What somebody has told a being, on the phone and in long chats, oldest first. */
const toldTo = (account: Account, beingId: string): string[] =>
  [...account.ledger.all("phone_mode_messages"), ...account.ledger.all("messages")]
    .filter(({ being_id, role, text }) => being_id === beingId && role === "user" && text)
    .sort((one, other) => one.created_at - other.created_at)
    .map(({ text }) => text);

function sceneOf(account: Account, beingId: string): Scene {
  const { user } = account;
  const name = /(?:call me|叫我)\s*["“「]?([\p{L}\p{N}]+)/iu.exec(personaOf(account, beingId))?.[1];
  const isChinese = account.language.startsWith("zh");
  return {
    voice: voiceOf(account, beingId),
    being: requireBeing(account, beingId).name,
    name: name || user.preferred_name || (isChinese ? "朋友" : "friend"),
    isChinese,
    timeZone: user.time_zone || "UTC",
    now: new Date(),
    earlier: toldTo(account, beingId),
  };
}

/** Lets a being say something in one of its conversations; said `again`, it finds other words. */
function talk(
  account: Account,
  beingId: string,
  place: string,
  say: (scene: Scene, course: Course) => string,
  again = false,
) {
  const known = courses(account).get(place);
  const now = known ? (again ? { ...known.before, thread: undefined, said: known.now.said } : known.now) : newCourse();
  const before = structuredClone(now);
  const text = say(sceneOf(account, beingId), now);
  courses(account).set(place, { now, before });
  return text;
}

export function answerIn(account: Account, beingId: string, place: string, said: Said, again?: boolean): string {
  if (!said.kind && !again) takeNote(account, beingId, place, said.text);
  return talk(account, beingId, place, (scene, course) => answer(scene, course, said), again);
}
/** Lets a being begin a conversation with the first line. The next lines follow as the user answers. */
export const beginIn = (account: Account, beingId: string, lines: string[]): string =>
  talk(account, beingId, beingId, (_, course) => begin(course, lines));
export const greetingOf = (account: Account, beingId: string): string => talk(account, beingId, beingId, greet);
export const thoughtOf = (account: Account, beingId: string): string => talk(account, beingId, beingId, think);

/** Separates a being's thought, which stands in brackets on the first line, from its messages. */
export function withThought(text: string): { thought?: string; messages: string[] } {
  const [first = "", ...rest] = text.split("\n");
  const thought = /^[(（](.+)[)）]$/u.exec(first)?.[1];
  return thought ? { thought, messages: rest } : { messages: [first, ...rest] };
}
