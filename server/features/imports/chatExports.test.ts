import { deflateRawSync } from "node:zlib";
import { readChatExport } from "./chatExports";
import { readPersona } from "./personaDocument";

const bytes = (data: unknown) => new TextEncoder().encode(typeof data === "string" ? data : JSON.stringify(data));

/** An archive with one packed file. */
function zipped(name: string, content: Uint8Array): Uint8Array {
  const packed = deflateRawSync(content);
  const local = Buffer.alloc(30);
  local.writeUInt32LE(0x04034b50, 0);
  local.writeUInt16LE(name.length, 26);
  const entry = Buffer.alloc(46);
  entry.writeUInt32LE(0x02014b50, 0);
  entry.writeUInt16LE(8, 10);
  entry.writeUInt32LE(packed.length, 20);
  entry.writeUInt16LE(name.length, 28);
  const end = Buffer.alloc(22);
  end.writeUInt32LE(0x06054b50, 0);
  end.writeUInt16LE(1, 10);
  end.writeUInt32LE(local.length + name.length + packed.length, 16);
  return Buffer.concat([local, Buffer.from(name), packed, entry, Buffer.from(name), end]);
}

const said = (role: string, text: string, parent: string, metadata = {}) => ({
  parent,
  message: { author: { role }, create_time: 1_700_000_000, content: { parts: [text] }, metadata },
});
const chatGPT = [
  {
    title: "Dinner",
    current_node: "c",
    mapping: {
      a: { message: null },
      b: said("user", "hello", "a", { attachments: [{ id: "file-1", name: "fridge.jpg" }] }),
      // Written anew: only the branch that was kept counts.
      old: said("assistant", "old answer", "b"),
      c: said("assistant", "hi", "b"),
    },
  },
];
const claude = [
  {
    name: "Dinner",
    chat_messages: [
      { sender: "human", text: "hello", created_at: "2023-11-14T22:13:20Z" },
      { sender: "assistant", text: "", content: [{ text: "hi" }], created_at: "2023-11-14T22:13:20Z" },
    ],
  },
];
const piece = (type: string, content: string, parent: string, children: string[]) => ({
  parent,
  children,
  message: { inserted_at: "2023-11-14T22:13:20Z", fragments: [{ type, content }] },
});
const deepSeek = [
  {
    title: "Dinner",
    inserted_at: "2023-11-14T22:13:20Z",
    mapping: {
      root: { message: null },
      1: piece("REQUEST", "hello", "root", ["2"]),
      2: piece("RESPONSE", "hi", "1", []),
    },
  },
];
const gemini = [
  {
    header: "Gemini Apps",
    title: "Prompted hello",
    time: "2023-11-14T22:13:20Z",
    safeHtmlItem: [{ html: "<p>hi</p>" }],
  },
];

test.each([
  ["ChatGPT", zipped("conversations.json", bytes(chatGPT))],
  ["Claude", bytes(claude)],
  ["DeepSeek", bytes(deepSeek)],
  ["Gemini", bytes(gemini)],
  ["generic", bytes('{"role":"human","content":"hello"}\n{"role":"ai","content":"hi"}\n')],
])("an export from %s gives its chats", (provider, content) => {
  const found = readChatExport(content);
  expect(found?.provider).toBe(provider);
  const [chat] = found!.chats;
  expect(chat!.messages.map(({ speaker, text }) => `${speaker}: ${text}`)).toEqual(["user: hello", "assistant: hi"]);
  expect(chat!.missing).toEqual(provider === "ChatGPT" ? ["fridge.jpg"] : []);
});

test("a document without chats tells of a character", () => {
  const text = "# Mira Holt\n\nMira draws maps of places that no longer exist.";
  expect(readChatExport(bytes(text))).toBeUndefined();
  expect(readPersona("mira.md", bytes(text))).toMatchObject({
    name: "Mira Holt",
    description: "Mira draws maps of places that no longer exist.",
    truncated: false,
  });
});
