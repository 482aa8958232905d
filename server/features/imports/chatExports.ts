import { isRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { isZip, readZip } from "./zip";

interface ExportedMessage {
  speaker: string;
  text: string;
  /** 0 when unknown. */
  at: number;
}

export interface ExportedChat {
  title: string;
  messages: ExportedMessage[];
  /** Files that the messages speak of and the export lacks. */
  missing: string[];
}

interface ChatExport {
  provider: string;
  chats: ExportedChat[];
}

const objects = (value: unknown): JsonRecord[] => (Array.isArray(value) ? value.filter(isRecord) : []);
/** Seconds, milliseconds or a written date. */
function time(value: unknown): number {
  if (typeof value === "number") return Math.round(value < 1e11 ? value * 1000 : value);
  return Date.parse(textOf(value)) || 0;
}

/** Follows a tree of messages from its newest leaf up to the root. */
function branch(mapping: JsonRecord, leaf: string): JsonRecord[] {
  const path: JsonRecord[] = [];
  for (let node = mapping[leaf]; isRecord(node) && path.length < 100_000; node = mapping[textOf(node.parent)]) {
    path.push(node);
  }
  return path.reverse();
}

function fromChatGPT(chat: JsonRecord, files: string[]): ExportedChat {
  const missing: string[] = [];
  const messages = branch(chat.mapping as JsonRecord, textOf(chat.current_node)).flatMap(
    ({ message }): ExportedMessage[] => {
      if (!isRecord(message) || !isRecord(message.author) || !isRecord(message.content)) return [];
      const metadata = isRecord(message.metadata) ? message.metadata : {};
      for (const { id, name } of objects(metadata.attachments)) {
        if (!files.some((file) => file.includes(textOf(id)))) missing.push(textOf(name) || textOf(id));
      }
      const words = Array.isArray(message.content.parts) ? message.content.parts.map(textOf).join("\n").trim() : "";
      const speaker = textOf(message.author.role);
      const isTalk = (speaker === "user" || speaker === "assistant") && words !== "";
      return isTalk ? [{ speaker, text: words, at: time(message.create_time) }] : [];
    },
  );
  return { title: textOf(chat.title), messages, missing };
}

function fromClaude(chat: JsonRecord): ExportedChat {
  const talk = objects(chat.chat_messages);
  const messages = talk.map(({ sender, text: words, content, created_at }) => ({
    speaker: sender === "human" ? "user" : "assistant",
    text: (
      textOf(words) ||
      objects(content)
        .map((part) => textOf(part.text))
        .join("\n")
    ).trim(),
    at: time(created_at),
  }));
  return {
    title: textOf(chat.name),
    messages: messages.filter((message) => message.text),
    missing: talk.flatMap(({ files }) => objects(files).map(({ file_name }) => textOf(file_name))).filter(Boolean),
  };
}

function fromDeepSeek(chat: JsonRecord): ExportedChat {
  const mapping = chat.mapping as JsonRecord;
  const parents = new Set(Object.values(mapping).map((node) => isRecord(node) && textOf(node.parent)));
  const leaf = Object.keys(mapping).findLast((id) => !parents.has(id));
  const messages = branch(mapping, leaf ?? "").flatMap(({ message }) => {
    if (!isRecord(message)) return [];
    return objects(message.fragments).flatMap(({ type, content }): ExportedMessage[] => {
      const speaker = { REQUEST: "user", RESPONSE: "assistant" }[textOf(type)];
      return speaker && textOf(content) ? [{ speaker, text: textOf(content), at: time(message.inserted_at) }] : [];
    });
  });
  return { title: textOf(chat.title), messages, missing: [] };
}

const plain = (html: string) =>
  html
    .replace(/<(br|\/p|\/li|\/h\d)[^>]*>/gi, "\n")
    .replace(/<[^>]+>/g, "")
    .replace(
      /&#39;|&quot;|&lt;|&gt;|&amp;|&nbsp;/g,
      (entity) => ({ "&#39;": "'", "&quot;": '"', "&lt;": "<", "&gt;": ">", "&amp;": "&", "&nbsp;": " " })[entity]!,
    )
    .trim();

/** Activity has no conversations, only questions with their answers: a day makes one. */
function fromGemini(activity: JsonRecord[]): ExportedChat[] {
  const days = new Map<string, JsonRecord[]>();
  for (const item of activity.toReversed()) {
    const day = textOf(item.time).slice(0, 10);
    days.set(day, [...(days.get(day) ?? []), item]);
  }
  return [...days].map(([title, items]) => ({
    title,
    missing: [],
    messages: items.flatMap((item) => {
      const at = time(item.time);
      const question = textOf(item.title).replace(/^(Prompted|已提示|提示)[\s:：]*/, "");
      const answer = plain(
        objects(item.safeHtmlItem)
          .map(({ html }) => textOf(html))
          .join("\n"),
      );
      return [
        { speaker: "user", text: question, at },
        { speaker: "assistant", text: answer, at },
      ].filter((message) => message.text);
    }),
  }));
}

const SPEAKERS = ["role", "sender", "speaker", "author", "from", "name"];
const WORDS = ["content", "text", "message", "body"];
const TIMES = ["timestamp", "created_at", "create_time", "time", "date"];
const first = (item: JsonRecord, fields: string[]) => fields.map((field) => item[field]).find((value) => value != null);
const KNOWN: Record<string, string> = {
  human: "user",
  me: "user",
  ai: "assistant",
  bot: "assistant",
  model: "assistant",
};

function plainMessages(list: unknown): ExportedMessage[] {
  return objects(list).flatMap((item) => {
    const [speaker, words] = [textOf(first(item, SPEAKERS)), textOf(first(item, WORDS)).trim()];
    const named = KNOWN[speaker.toLowerCase()] ?? speaker;
    return named && named !== "system" && words ? [{ speaker: named, text: words, at: time(first(item, TIMES)) }] : [];
  });
}

/** Whatever names a speaker and what they said, in one list or in several. */
function fromAnything(data: unknown): ExportedChat[] {
  const list = Array.isArray(data)
    ? data
    : isRecord(data) && Array.isArray(data.conversations)
      ? data.conversations
      : [data];
  const chats = objects(list).flatMap((chat): ExportedChat[] => {
    const messages = plainMessages(chat.messages ?? chat.chat);
    return messages.length > 0 ? [{ title: textOf(chat.title ?? chat.name), messages, missing: [] }] : [];
  });
  if (chats.length > 0) return chats;
  const messages = plainMessages(list);
  return messages.length > 1 ? [{ title: "", messages, missing: [] }] : [];
}

function recognise(data: unknown, files: string[]): ChatExport | undefined {
  const list = objects(data);
  const [sample] = list;
  if (isRecord(sample?.mapping)) {
    const isDeepSeek = "inserted_at" in sample;
    const chats = list.map((chat) => (isDeepSeek ? fromDeepSeek(chat) : fromChatGPT(chat, files)));
    return { provider: isDeepSeek ? "DeepSeek" : "ChatGPT", chats };
  }
  if (Array.isArray(sample?.chat_messages)) return { provider: "Claude", chats: list.map(fromClaude) };
  if (/^Gemini/.test(textOf(sample?.header))) return { provider: "Gemini", chats: fromGemini(list) };
  const chats = fromAnything(data);
  return chats.length > 0 ? { provider: "generic", chats } : undefined;
}

function parse(content: string): unknown {
  try {
    return JSON.parse(content);
  } catch {
    // One value a line.
    return content.split("\n").flatMap((line) => (line.trim() ? [JSON.parse(line)] : []));
  }
}

/** The chats of an export from another product; nothing when there are none in it. */
export function readChatExport(bytes: Uint8Array): ChatExport | undefined {
  const archive = isZip(bytes) ? readZip(bytes) : undefined;
  const names = [...(archive?.keys() ?? [])];
  const sources = archive
    ? names
        .filter((name) => /(conversations|MyActivity|chat.*|messages)\.jsonl?$/i.test(name))
        .map((name) => archive.get(name)!)
    : [() => bytes];
  for (const source of sources) {
    try {
      const found = recognise(parse(new TextDecoder().decode(source())), names);
      const chats = found?.chats.filter(({ messages }) => messages.length > 0) ?? [];
      if (found && chats.length > 0) return { ...found, chats };
    } catch {
      // Not this one.
    }
  }
  return undefined;
}
