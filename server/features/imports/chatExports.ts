import { isRecord, parseJson, recordsOf, textOf, type JsonRecord } from "@/core/shared/json";
import { filesIn, isZip, textIn, type PackedFile } from "./files";
import { markdownOf, withoutEntities } from "./markup";

interface ExportedMessage {
  speaker: string;
  text: string;
  /** 0 when unknown. */
  at: number;
  /** The message's files, as far as the export contains them. */
  files?: PackedFile[];
}

export interface ExportedChat {
  title: string;
  messages: ExportedMessage[];
  /** Names of files that the messages mention, but the export doesn't contain. */
  missing: string[];
}

interface ChatExport {
  provider: string;
  chats: ExportedChat[];
}

const firstOf = (item: JsonRecord, fields: string[]) =>
  fields.map((field) => item[field]).find((value) => value != null);

/** Reads a time: seconds, milliseconds, microseconds or a written date. Some databases wrap it in an object. */
function time(value: unknown): number {
  if (isRecord(value)) return time(Object.values(value)[0]);
  const number = typeof value === "string" && value.trim() ? Number(value) : value;
  if (typeof number !== "number" || Number.isNaN(number)) return Date.parse(textOf(value)) || 0;
  const at = Math.round(number < 1e11 ? number * 1000 : number < 1e14 ? number : number / 1000);
  return at > 0 && at < 1e14 ? at : 0;
}

/** A message's words, which are one text or several parts. Parts of other types hold thoughts, tools and pictures. */
function wordsOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(wordsOf).filter(Boolean).join("\n\n");
  if (!isRecord(value)) return textOf(value).trim();
  const isSaid = /^$|^text|_text$|^(audio_transcription|voice_note)$/.test(textOf(value.type ?? value.content_type));
  return isSaid ? wordsOf(value.text ?? value.parts ?? value.content) : "";
}

const filesNamed = (...lists: unknown[]) =>
  lists.flatMap((list) => recordsOf(list).map((file) => textOf(file.file_name ?? file.name))).filter(Boolean);

/** Follows a tree of messages from a leaf, the newest unless it is named, up to the root. */
function branch(tree: JsonRecord, named?: string): JsonRecord[] {
  const parents = new Set(Object.values(tree).map((node) => isRecord(node) && node.parent));
  const leaf = named && isRecord(tree[named]) ? named : Object.keys(tree).findLast((id) => !parents.has(id));
  const path: JsonRecord[] = [];
  for (let node = tree[leaf ?? ""]; isRecord(node) && path.length < 100_000; node = tree[textOf(node.parent)]) {
    path.push(node);
  }
  return path.reverse();
}

/** The pictures in a message and the files beside it, under the ids that they have in the archive. */
function filesOf(content: unknown, { attachments }: JsonRecord): Map<string, string> {
  const parts = isRecord(content) ? recordsOf(content.parts) : [];
  const pictures = parts.map(({ asset_pointer }) => /file[-_]\w+/.exec(textOf(asset_pointer))?.[0] ?? "");
  const named = recordsOf(attachments).map(({ id, name }) => [textOf(id), textOf(name)] as const);
  return new Map([...pictures.map((id) => [id, ""] as const), ...named].filter(([id]) => id));
}

function fromChatGPT(chat: JsonRecord, archive: PackedFile[]): ExportedChat {
  const missing: string[] = [];
  const messages = branch(chat.mapping as JsonRecord, textOf(chat.current_node)).flatMap(
    ({ message }): ExportedMessage[] => {
      if (!isRecord(message) || !isRecord(message.author)) return [];
      const metadata = isRecord(message.metadata) ? message.metadata : {};
      // Messages to a tool, or only to the model, were never shown to the user.
      if (metadata.is_visually_hidden_from_conversation || (message.recipient ?? "all") !== "all") return [];
      const files = [...filesOf(message.content, metadata)].flatMap(([id, name]) => {
        const packed = archive.find((file) => file.name.includes(id));
        if (!packed && name) missing.push(name);
        return packed ? [{ ...packed, name: name || packed.name.replace(/^.*\//, "") }] : [];
      });
      const at = time(message.create_time);
      const { role } = message.author;
      // Of a tool's work, only the pictures are shown.
      if (role === "tool") return [{ speaker: "assistant", text: "", at, files }];
      if (role !== "user" && role !== "assistant") return [];
      // Sources stand in the text as marks that only the product's own pages can draw.
      const cited = recordsOf(metadata.content_references)
        .filter(({ matched_text }) => /[\ue200†]/.test(textOf(matched_text)))
        .reduce(
          (text, { matched_text, alt }) => text.replaceAll(textOf(matched_text), () => textOf(alt)),
          wordsOf(message.content),
        );
      return [{ speaker: role, text: cited.replace(/\ue200[^\ue201]*\ue201/g, ""), at, files }];
    },
  );
  return { title: textOf(chat.title), messages, missing };
}

/** Claude's exports contain this text in place of each tool that was used. */
const UNSUPPORTED = /(```\s*)?This block is not supported on your current device yet\.?(\s*```)?/g;

function fromClaude(chat: JsonRecord): ExportedChat {
  const all = recordsOf(chat.chat_messages);
  const tree = Object.fromEntries(
    all.map((message) => [textOf(message.uuid), { parent: message.parent_message_uuid, message }]),
  );
  const path = branch(tree, textOf(chat.current_leaf_message_uuid)).map(({ message }) => message as JsonRecord);
  // Older exports don't say what answers what.
  const talk = all.every(({ uuid, parent_message_uuid }) => uuid && parent_message_uuid) ? path : all;
  return {
    title: textOf(chat.name),
    messages: talk.map(({ sender, text, content, created_at }) => ({
      speaker: sender === "human" ? "user" : "assistant",
      text: (wordsOf(content) || textOf(text)).replace(UNSUPPORTED, "").replace(/\n{3,}/g, "\n\n"),
      at: time(created_at),
    })),
    missing: talk.flatMap(({ files }) => filesNamed(files)),
  };
}

function fromDeepSeek(chat: JsonRecord): ExportedChat {
  const talk = branch(chat.mapping as JsonRecord).map(({ message }) => (isRecord(message) ? message : {}));
  const said = (message: JsonRecord, kind: string) =>
    wordsOf(recordsOf(message.fragments).flatMap(({ type, content }) => (type === kind ? [content] : [])));
  return {
    title: textOf(chat.title),
    messages: talk.flatMap((message) => [
      { speaker: "user", text: said(message, "REQUEST"), at: time(message.inserted_at) },
      { speaker: "assistant", text: said(message, "RESPONSE"), at: time(message.inserted_at) },
    ]),
    missing: talk.flatMap(({ files }) => filesNamed(files)),
  };
}

/**
 * Finds the words with which the titles of questions begin, such as "Prompted " or "送信したメッセージ: ". They depend on the
 * account's language, so the most frequent beginning counts.
 */
function deedIn(titles: string[]): string {
  const times = new Map<string, number>();
  for (const title of titles) {
    const deed = /^(Prompted\s|[^:：\n]{1,40}[:：]\s*)/.exec(title)?.[0] ?? "";
    times.set(deed, (times.get(deed) ?? 0) + 1);
  }
  return [...times].toSorted(([, a], [, b]) => b - a)[0]?.[0] ?? "";
}

/**
 * Gemini's activity lists questions with their answers, newest first. Entries with the same address make a chat, and
 * entries without one make a chat for each day.
 */
function fromGemini(activity: JsonRecord[]): ExportedChat[] {
  const items = activity.map((item) => ({
    title: withoutEntities(textOf(item.title)),
    answer: markdownOf(
      recordsOf(item.safeHtmlItem)
        .map(({ html }) => textOf(html))
        .join("\n"),
    ),
    at: time(item.time),
    chat: /gemini\.google\.com\/app\/\w+/.exec(JSON.stringify([item.titleUrl, item.details]))?.[0],
    day: textOf(item.time).slice(0, 10),
  }));
  const deed = deedIn(items.filter(({ answer }) => answer).map(({ title }) => title));
  const chats = new Map<string, ExportedChat>();
  for (const { title, answer, at, chat, day } of items.toSorted((a, b) => a.at - b.at)) {
    const isQuestion = deed !== "" && title.startsWith(deed);
    // Other activity, such as "Gave feedback" or "Used Gemini Apps".
    if (!answer && !isQuestion) continue;
    const place = chat ?? day;
    if (!chats.has(place)) chats.set(place, { title: chat ? "" : day, messages: [], missing: [] });
    chats
      .get(place)!
      .messages.push(
        { speaker: "user", text: isQuestion ? title.slice(deed.length) : title, at },
        { speaker: "assistant", text: answer, at },
      );
  }
  return [...chats.values()];
}

const LISTS = ["messages", "conversations", "responses", "history", "chat"];
const SPEAKERS = ["role", "sender", "speaker", "author", "from", "name"];
const WORDS = ["content", "text", "message", "body", "mes", "value"];
const TIMES = ["timestamp", "created_at", "create_time", "time", "date", "send_date"];
const KNOWN: Record<string, string> = {
  user: "user",
  human: "user",
  me: "user",
  assistant: "assistant",
  ai: "assistant",
  bot: "assistant",
  model: "assistant",
  gpt: "assistant",
};
const SILENT = ["", "system", "developer", "tool", "function"];

function plainMessages(list: unknown): ExportedMessage[] {
  return recordsOf(list).flatMap((item) => {
    // Some exports wrap each message in another object.
    const message = [item.message, item.response].find(isRecord) ?? item;
    const who = firstOf(message, SPEAKERS);
    const named = isRecord(who) ? textOf(who.role ?? who.name) : textOf(who);
    const speaker =
      typeof item.is_user === "boolean" ? (item.is_user ? "user" : "assistant") : (KNOWN[named.toLowerCase()] ?? named);
    const at = time(firstOf(message, TIMES) ?? firstOf(item, TIMES));
    return SILENT.includes(speaker) || item.is_system === true
      ? []
      : [{ speaker, text: wordsOf(firstOf(message, WORDS)), at }];
  });
}

/** Reads exports of unknown products: any lists of objects that name a speaker and a text. */
function fromAnything(list: JsonRecord[]): ExportedChat[] {
  const chats = list.flatMap((chat): ExportedChat[] => {
    const about = [chat.chat, chat.conversation].find(isRecord) ?? chat;
    const messages = plainMessages(firstOf(chat, LISTS));
    return messages.length > 0 ? [{ title: textOf(about.title ?? about.name), messages, missing: [] }] : [];
  });
  if (chats.length > 0) return chats;
  const messages = plainMessages(list);
  return messages.length > 1 ? [{ title: "", messages, missing: [] }] : [];
}

const isChat = (item: JsonRecord) => isRecord(item.mapping) || Array.isArray(item.chat_messages);

interface Product {
  name: string;
  made(item: JsonRecord): boolean;
  read(items: JsonRecord[], files: PackedFile[]): ExportedChat[];
}

const PRODUCTS: Product[] = [
  {
    name: "DeepSeek",
    made: (item) => isRecord(item.mapping) && "inserted_at" in item,
    read: (chats) => chats.map(fromDeepSeek),
  },
  {
    name: "ChatGPT",
    made: (item) => isRecord(item.mapping),
    read: (chats, files) => chats.map((chat) => fromChatGPT(chat, files)),
  },
  { name: "Claude", made: (item) => Array.isArray(item.chat_messages), read: (chats) => chats.map(fromClaude) },
  { name: "Gemini", made: (item) => /Gemini/.test(textOf(item.header)), read: fromGemini },
  // Must stay last: other files in a product's archive, such as settings, may look like chats. They don't count once a
  // product above has found chats.
  { name: "generic", made: () => true, read: fromAnything },
];

/** The objects in a file: one list, a single object, or one object per line. A damaged line costs only itself. */
function itemsIn(text: string): JsonRecord[] {
  const data = parseJson(text) ?? text.split("\n").map(parseJson);
  if (isRecord(data)) return Array.isArray(data.conversations) ? recordsOf(data.conversations) : [data];
  return recordsOf(data);
}

/** The objects in a file. For an archive: those in each file that may hold chats, also in an archive inside. */
function* listsIn(bytes: Uint8Array, depth = 0): Generator<{ items: JsonRecord[]; files: PackedFile[] }> {
  if (!isZip(bytes)) {
    yield { items: itemsIn(textIn(bytes)), files: [] };
    return;
  }
  const packed = filesIn(bytes);
  const wanted = depth === 0 ? /\.(jsonl?|ndjson|zip)$/i : /\.(jsonl?|ndjson)$/i;
  const inOrder = packed.toSorted((a, b) => a.name.localeCompare(b.name, "en", { numeric: true }));
  for (const { unpack } of inOrder.filter(({ name }) => wanted.test(name))) {
    const content = unpack();
    if (!content) continue;
    for (const { items, files } of listsIn(content, depth + 1)) yield { items, files: files.length ? files : packed };
  }
}

/** The chats of an export from another product; nothing when there are none in it. */
export function readChatExport(bytes: Uint8Array): ChatExport | undefined {
  const found = PRODUCTS.map((product) => ({ ...product, chats: [] as ExportedChat[] }));
  const known = new Set<unknown>();
  for (const { items, files } of listsIn(bytes)) {
    const made = new Map(found.map((product) => [product, [] as JsonRecord[]]));
    for (const item of items) {
      const product = found.find((one) => one.made(item))!;
      const id = isChat(item) && (item.conversation_id ?? item.uuid ?? item.id);
      // Some archives contain the same chats twice, in one file and in parts.
      if (id && known.has(id)) continue;
      known.add(id);
      made.get(product)!.push(item);
    }
    for (const [{ read, chats }, its] of made) {
      for (const chat of read(its, files)) {
        const said = chat.messages.map((message) => ({ ...message, text: message.text.trim() }));
        const messages = said.filter((message) => message.text || message.files?.length);
        if (messages.length > 0) chats.push({ ...chat, messages });
      }
    }
  }
  const [first, ...others] = found.filter(({ chats }) => chats.length > 0);
  const products = others.filter(({ name }) => name !== "generic");
  if (!first) return undefined;
  return products.length > 0
    ? { provider: "generic", chats: [first, ...products].flatMap(({ chats }) => chats) }
    : { provider: first.name, chats: first.chats };
}
