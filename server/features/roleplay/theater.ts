/*
 * Holds the state of the role play and does its writing and painting. An account's shelf holds
 * cards, a card its chats, a chat its messages, and a message its versions, all changed in place.
 * A reply, draft or picture first marks itself as running, then timers fill in the same objects,
 * and tellOfChange reports the end. The next waiting script of the account can set the pace and
 * the failure, and for replies and drafts the text; without one, the card's lines and the server's
 * pace serve.
 */
import { Code } from "@connectrpc/connect";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Caller } from "../../feature";
import { isChinese, titleFrom } from "../../language";
import { photoFor, photoSize, pictureType, readPhoto, type Photo } from "../../pictures";
import { scripts } from "../chats";
import { models } from "../modelCatalog";
import { readCharacterCard, type CharacterCard } from "./cards";
import { nextLine, withNames } from "./voices";

const PIECE_LENGTH = 6;

interface Picture {
  id: string;
  prompt: string;
  width: number;
  height: number;
  /** The text that the picture illustrates. */
  text: string;
  photo: Photo;
}

interface Version {
  text: string;
  /**
   * Text is added to a reply while it is "running"; with another status, the writer gives up at
   * its next piece.
   */
  status: "running" | "done" | "stopped" | "interrupted" | "failed";
  errorKey?: string;
  pictures: Picture[];
}

export interface Message {
  id: bigint;
  /**
   * Shared by a user's line and its answer, which lets a retry find the reply; empty for
   * greetings.
   */
  requestId: string;
  role: "user" | "assistant";
  createdAtMs: number;
  versions: Version[];
  /** The version shown. */
  index: number;
  /**
   * Rises when a version is added, edited or selected, but not with the pieces of a growing reply.
   * Clients send it back to show which state they acted on.
   */
  revision: bigint;
}

export interface AuthorNote {
  text: string;
  interval: number;
  depth: number;
  position: number;
  role: number;
}

export interface Chat {
  id: string;
  sourceChatId: string;
  /** In a branch, the last sentence before it; otherwise empty. */
  lastWords: string;
  messages: Message[];
  updatedAtMs: number;
  note: AuthorNote;
  drafts: Map<string, { text: string; status: "running" | "done" | "failed"; errorKey?: string }>;
  /**
   * A count instead of a flag, since several pictures can be in the making at once.
   */
  picturesRunning: number;
}

export interface Card {
  id: string;
  png: Uint8Array;
  content: CharacterCard;
  modelId: string;
  note: { text: string; enabled: boolean; mode: number };
  chats: Map<string, Chat>;
}

/** The character cards of an account. */
export const shelf = keptWith((_account: Account) => new Map<string, Card>());
/** How fast the server writes and paints, in milliseconds. */
export const pace = keptWith((_server: Companion) => ({ piece: 45, picture: 2500 }));
/** What each request id was used for. */
const uses = keptWith((_account: Account) => new Map<string, string>());

/**
 * Relies on `index` pointing at an existing version, which isn't so for an answer that reply
 * hasn't begun yet.
 */
export const shown = (message: Message) => message.versions[message.index]!;
export const isReplying = (chat: Chat) => chat.messages.some((message) => shown(message).status === "running");
export const tellOfChange = ({ server, account }: Caller) =>
  server.tell(account, { type: "resource_changed", resource: "roleplay" });

export function requireCard(account: Account, id: string): Card {
  const card = shelf(account).get(id);
  if (!card) throw refusal("roleplay.notFound", Code.NotFound);
  return card;
}

export function requireChat(account: Account, { cardId, chatId }: { cardId: string; chatId: string }) {
  const card = requireCard(account, cardId);
  const chat = card.chats.get(chatId);
  if (!chat) throw refusal("roleplay.chatNotFound", Code.NotFound);
  return { card, chat };
}

/** Does the work of a request once, however often it arrives. */
export function once<Outcome>(account: Account, requestId: string, use: string, work: () => Outcome): Promise<Outcome> {
  // An id stays bound to its first use. One that served for a line in a chat is refused for a
  // draft there, while the same use passes on to account.once under the same key. An empty id is
  // refused, as unrelated requests would share it.
  const known = uses(account).get(requestId);
  if (!requestId || (known && known !== use)) throw refusal("roleplay.requestConflict", Code.AlreadyExists);
  uses(account).set(requestId, use);
  return account.once(`roleplay:${requestId}`, work);
}

export function addCard({ server, account }: Caller, png: Uint8Array): Card {
  const content = readCharacterCard(png);
  const note = { text: "", enabled: false, mode: 0 };
  const card: Card = { id: server.newId(), png, content, modelId: models[0]!.id, note, chats: new Map() };
  shelf(account).set(card.id, card);
  return card;
}

/**
 * Without a preferred name, the word for the user follows the language of the text itself, so a
 * Chinese card reads naturally for an account in another language.
 */
export const namesIn = (account: Account, card: Card) => (text: string) =>
  withNames(text, card.content.name, account.user.preferred_name || (isChinese(text) ? "你" : "you"));

export function newMessage(server: Companion, role: Message["role"], texts: string[], requestId = ""): Message {
  const versions = texts.map((text): Version => ({ text, status: "done", pictures: [] }));
  return { id: BigInt(server.newId()), requestId, role, createdAtMs: Date.now(), versions, index: 0, revision: 1n };
}

export function addChat(
  { server, account }: Caller,
  card: Card,
  note: AuthorNote,
  from?: Chat,
  through?: bigint,
): Chat {
  const withTheirNames = namesIn(account, card);
  const { first_mes, alternate_greetings } = card.content;
  // Blank greetings are dropped, and the others become versions of one opening message to choose
  // from. A first_mes with two alternatives, one of them blank, gives one message with two
  // versions.
  const greetings = [first_mes, ...alternate_greetings].filter((text) => text.trim()).map(withTheirNames);
  // A branch gets deep copies under new ids, so edits in it leave the source alone. Comparing ids
  // selects the right part as long as they rise along the chat.
  const messages = from
    ? from.messages
        .filter(({ id }) => id <= through!)
        .map((one) => ({ ...structuredClone(one), id: BigInt(server.newId()) }))
    : greetings.length > 0
      ? [newMessage(server, "assistant", greetings)]
      : [];
  const chat: Chat = {
    id: server.newId(),
    sourceChatId: from?.id ?? "",
    lastWords: from ? lastSentence(shown(messages.at(-1)!).text) : "",
    messages,
    updatedAtMs: Date.now(),
    note: { ...(from?.note ?? note) },
    drafts: new Map(),
    picturesRunning: 0,
  };
  card.chats.set(chat.id, chat);
  return chat;
}

/** In one line, without the marks of speech and narration. */
const plain = (text: string) =>
  text
    .replace(/[*"“”]/g, "")
    .replace(/\s+/g, " ")
    .trim();

/**
 * "She nods. Come in!" gives "Come in!". A text of nothing but end marks has no match and is used
 * whole.
 */
const lastSentence = (text: string) =>
  plain(text)
    .match(/[^.!?。！？…]+[.!?。！？…]*$/u)?.[0]
    .trim() ?? plain(text);

/** A branch is named after the sentence where it leaves the story, every other chat after the user's first words. */
export function titleOf({ messages, lastWords }: Chat): string {
  const said = messages.find(({ role }) => role === "user");
  return titleFrom(lastWords || (said ? plain(shown(said).text) : ""));
}

/** Uses the global timers, which tests can control, and doesn't keep the process alive. */
const sleep = (ms: number) =>
  new Promise<void>((resolve) => void (setTimeout(resolve, ms) as unknown as NodeJS.Timeout).unref());

/** Calls `write` with more and more of the text, until it is whole or no longer wanted. */
async function grow(text: string, every: number, write: (text: string, isWhole: boolean) => boolean): Promise<void> {
  // Splits by code points, so that a piece can't end in the middle of an emoji's surrogate pair.
  const letters = [...text];
  // A text of 14 characters arrives as 6, 12 and 14. An empty one still gets one call with isWhole
  // set, without which its status would stay "running".
  for (let length = PIECE_LENGTH; ; length += PIECE_LENGTH) {
    await sleep(every);
    const isWhole = length >= letters.length;
    if (!write(letters.slice(0, length).join(""), isWhole) || isWhole) return;
  }
}

/** Lets the character write the message's newest version. */
export function reply(caller: Caller, card: Card, chat: Chat, message: Message): void {
  const script = scripts(caller.account).shift();
  // Counts the user's lines and the versions already there, so a regenerated reply asks for
  // another line. The first answer to the second line has turn 2 + 0 - 1 = 1; regenerating it
  // gives 2.
  const turn = chat.messages.filter(({ role }) => role === "user").length + message.versions.length - 1;
  const text = script?.text ?? namesIn(caller.account, card)(nextLine(card.content, "character", turn));
  const version: Version = { text: "", status: "running", pictures: [] };
  message.versions.push(version);
  message.index = message.versions.length - 1;
  message.revision += 1n;
  chat.updatedAtMs = Date.now();
  tellOfChange(caller);
  void grow(text, script?.pace ?? pace(caller.server).piece, (written, isWhole) => {
    // Stopped in the meantime: returning false ends the timers and leaves the text and status as
    // they are.
    if (version.status !== "running") return false;
    version.text = written;
    if (isWhole) {
      version.status = script?.failure ? "failed" : "done";
      version.errorKey = script?.failure && "roleplay.generationFailed";
      tellOfChange(caller);
    }
    return true;
  });
}

/** Writes a suggestion that continues the user's text. */
export function writeDraft(caller: Caller, card: Card, chat: Chat, requestId: string, prefix: string): void {
  const script = scripts(caller.account).shift();
  // Two messages make one exchange, so five messages give turn 2.
  const turn = chat.messages.length >> 1;
  const line = script?.text ?? namesIn(caller.account, card)(nextLine(card.content, "user", turn));
  // Adds the space between the user's words and the suggestion, unless the prefix is empty or ends
  // in one, or the line is Chinese.
  const begun = prefix && !/\s$/.test(prefix) && !isChinese(line) ? `${prefix} ` : prefix;
  const draft: ReturnType<Chat["drafts"]["get"]> = { text: "", status: "running" };
  chat.drafts.set(requestId, draft);
  void grow(line, script?.pace ?? pace(caller.server).piece * 4, (written, isWhole) => {
    draft.text = begun + written;
    if (isWhole) {
      // A failed draft loses its text, the user's prefix included, unlike a failed reply, which
      // keeps what was written.
      Object.assign(draft, script?.failure ? { status: "failed", text: "" } : { status: "done" });
      tellOfChange(caller);
    }
    return true;
  });
}

/** Illustrates a message with the photo of this server that fits best. */
export async function paint(caller: Caller, chat: Chat, version: Version): Promise<void> {
  // Read before the wait. If the message is edited meanwhile, the picture still belongs to the old
  // text and messageRecord reports it as stale.
  const { text } = version;
  const script = scripts(caller.account).shift();
  // Runs before the first await, so the chat counts as painting as soon as the call returns.
  chat.picturesRunning += 1;
  await sleep(script?.pace ?? pace(caller.server).picture);
  chat.picturesRunning -= 1;
  if (!script?.failure) {
    const told = chat.messages.flatMap(({ versions }) => versions);
    // Hides the function `shown` within this block. Pictures of versions not on display count too,
    // so photoFor learns of every photo the chat has used.
    const shown = told.flatMap(({ pictures }) => pictures.map(({ photo }) => photo));
    const photo = photoFor(text, { around: told.map((other) => other.text).join("\n"), shown });
    const id = `illustration-${caller.server.newId()}`;
    // The download "roleplay-images" looks the file up under this id, so it is stored before the
    // picture is listed.
    caller.account.files.set(id, { mimeType: pictureType, content: readPhoto(photo) });
    const prompt = [...text.replace(/[\s*]+/g, " ").trim()].slice(0, 80).join("");
    version.pictures.push({ id, prompt, ...photoSize, text, photo });
  }
  tellOfChange(caller);
}
