/*
 * Runs readChatExport and readPersona over small files made in memory and compares what they find.
 * The builders at the top give messages and chats in the shape of each product, and bytes and zip
 * turn these into files. A table pairs such files with the expected provider and chats. Further
 * tests cover attachments, chats damaged in one place, text encodings, character documents and an
 * archive that was cut off.
 */
import { strFromU8, strToU8, zipSync } from "fflate";
import { readChatExport } from "./chatExports";
import { readPersona } from "./personaDocument";

/**
 * The same moment as create_time 1_700_000_000 in said, so seconds and written dates must come out
 * equal.
 */
const at = "2023-11-14T22:13:20Z";
/**
 * A string goes in as it stands, which lets a case hold broken JSON or several lines; anything
 * else is written as JSON.
 */
const bytes = (data: unknown) => strToU8(typeof data === "string" ? data : JSON.stringify(data));
const zip = (files: Record<string, unknown>) =>
  zipSync(
    Object.fromEntries(
      Object.entries(files).map(([name, data]) => [name, data instanceof Uint8Array ? data : bytes(data)]),
    ),
  );

/**
 * The keys in more are spread last, so they can add to the message's own or replace them. An empty
 * parent names no node, which ends the walk to the root there.
 */
const said = (role: string, text: unknown, parent: string, more = {}, metadata = {}) => ({
  parent,
  message: {
    author: { role },
    create_time: 1_700_000_000,
    content: { content_type: "multimodal_text", parts: [text] },
    metadata,
    ...more,
  },
});
/**
 * The last key of the mapping becomes the current node, so the order of the keys picks the branch:
 * with g last, the walk goes g, f, e, d and on up, and passes by old, which also hangs on d. The
 * empty id keeps chats from counting as duplicates.
 */
const chatGPT = (mapping: object, id = "") => [
  { title: "Dinner", id, current_node: Object.keys(mapping).at(-1), mapping },
];
const short = (text: string) => chatGPT({ a: said("user", text, "") });

/**
 * The text field repeats the parts and adds the notice for unsupported blocks, while content holds
 * a thought beside them. The reader must drop the thought, and must cut the notice when content is
 * absent.
 */
const wrote = (uuid: string, parent_message_uuid: string, sender: string, ...texts: string[]) => ({
  uuid,
  parent_message_uuid,
  sender,
  text: `${texts.join("\n")}\n\`\`\`\nThis block is not supported on your current device yet.\n\`\`\``,
  content: [{ type: "thinking", thinking: "Hm" }, ...texts.map((text) => ({ type: "text", text }))],
  created_at: at,
});
const claude = (...chat_messages: object[]) => [{ name: "Dinner", chat_messages }];

const piece = (parent: string, ...fragments: [type: string, content: string][]) => ({
  parent,
  message: { inserted_at: at, fragments: fragments.map(([type, content]) => ({ type, content })) },
});
/**
 * Both this and a ChatGPT chat have a mapping; inserted_at on the chat is what tells them apart.
 */
const deepSeek = (mapping: object) => [{ title: "Dinner", inserted_at: at, mapping }];

/**
 * Without html there is no safeHtmlItem at all, as for activity that has no answer. Because more
 * comes last, a case can replace the time.
 */
const did = (title: string, html = "", more = {}) => ({
  header: "Gemini Apps",
  title,
  time: at,
  ...(html && { safeHtmlItem: [{ html }] }),
  ...more,
});

/** Exports from each product, with the chats that the import must find in them. */
const exported: [what: string, file: Uint8Array, provider: string, ...chats: string[][]][] = [
  [
    "the branch that was kept, without what only the model saw",
    bytes(
      chatGPT({
        a: { message: null },
        b: said("system", "Be nice", "a"),
        c: said("user", "About me", "b", {}, { is_visually_hidden_from_conversation: true }),
        d: said("user", "hello", "c"),
        old: said("assistant", "an answer that was written anew", "d"),
        e: said("assistant", '{"query":"hello"}', "d", { recipient: "web" }),
        f: said("tool", "found", "e"),
        g: said(
          "assistant",
          "hi \ue200cite\ue202turn0\ue201, \ue200entity\ue202Bo\ue201",
          "f",
          {},
          {
            content_references: [
              { matched_text: " ", alt: "" },
              { matched_text: "\ue200entity\ue202Bo\ue201", alt: "Bo" },
            ],
          },
        ),
      }),
    ),
    "ChatGPT",
    ["user: hello", "assistant: hi , Bo"],
  ],
  [
    "a voice chat",
    bytes(chatGPT({ a: said("user", { content_type: "audio_transcription", text: "hello", direction: "in" }, "") })),
    "ChatGPT",
    ["user: hello"],
  ],
  [
    "an archive in several files, in a folder, beside others and a damaged one",
    zip({
      "export/conversations-010.json": short("third"),
      "export/conversations-002.json": short("second"),
      "export/conversations-001.json": '[{"title":"cut o',
      "export/conversations-000.json": [null, { mapping: null }, { mapping: { a: 1 } }, ...short("first")],
      "export/message_feedback.json": [
        { role: "user", content: "good" },
        { role: "user", content: "bad" },
      ],
    }),
    "ChatGPT",
    ["user: first"],
    ["user: second"],
    ["user: third"],
  ],
  [
    "the texts beside tools, the edited question and an archive in the archive",
    zip({
      "manifest.json": {},
      "conversations-000.zip": zip({
        "conversations.json": [
          ...claude(
            wrote("1", "0", "human", "helo"),
            wrote("2", "0", "human", "hello"),
            wrote("3", "2", "assistant", "Let me look.", "hi"),
          ),
          ...claude(),
        ],
      }),
    }),
    "Claude",
    ["user: hello", "assistant: Let me look.\n\nhi"],
  ],
  [
    "an older one, without branches and parts",
    bytes(claude({ ...wrote("1", "", "human", "hello"), content: undefined }, wrote("2", "", "assistant", "hi"))),
    "Claude",
    ["user: hello", "assistant: hi"],
  ],
  [
    "answers without the thoughts before them",
    bytes(
      deepSeek({
        root: { message: null },
        1: piece("root", ["REQUEST", "hello"]),
        2: piece("1", ["THINK", "Hm"], ["RESPONSE", "hi"]),
      }),
    ),
    "DeepSeek",
    ["user: hello", "assistant: hi"],
  ],
  [
    "activity in Chinese, with marks and lists, by conversation and by day",
    zip({
      "Takeout/我的活动/Gemini Apps/我的活动记录.json": [
        did("Gave feedback: Good response"),
        did("Prompted and later?", "<p>later</p>", { time: "2023-11-15T08:00:00Z" }),
        did("Prompted 1 &lt; 2?", "<p>Yes &mdash; <b>1</b> &lt; 2:</p><ul><li>so</li></ul>", {
          details: [{ url: "https://gemini.google.com/app/1a" }],
        }),
      ],
      "Takeout/我的活动/搜索/我的活动记录.json": [{ header: "Search", title: "Searched for hello", time: at }],
    }),
    "Gemini",
    ["user: 1 < 2?", "assistant: Yes — **1** < 2:\n\n-   so"],
    ["user: and later?", "assistant: later"],
  ],
  [
    "activity in Japanese",
    bytes([did("送信したメッセージ: hello: you", "<p>hi</p>"), did("送信したメッセージ: still there?"), did("使用")]),
    "Gemini",
    ["user: hello: you", "assistant: hi", "user: still there?"],
  ],
  [
    "one message a line, with parts, a mark at the start and a damaged line",
    bytes(
      '\ufeff{"role":"system","content":"Be nice"}\r\n{"role":"human","content":"hello"}\r\n{"role":"ai","con\r\n' +
        '{"type":"assistant","message":{"role":"assistant","content":[{"type":"tool_use"},{"type":"text","text":"hi"}]}}\r\n',
    ),
    "generic",
    ["user: hello", "assistant: hi"],
  ],
  [
    "one chat a line, as models are trained",
    bytes('{"messages":[{"role":"user","content":"1"}]}\n{"conversations":[{"from":"gpt","value":"2"}]}'),
    "generic",
    ["user: 1"],
    ["assistant: 2"],
  ],
  [
    "messages that are wrapped twice",
    bytes({
      conversations: [
        {
          conversation: { title: "Dinner" },
          responses: [
            {
              response: {
                sender: "ASSISTANT",
                message: "hi",
                create_time: { $date: { $numberLong: "1700000000000" } },
              },
            },
          ],
        },
      ],
    }),
    "generic",
    ["assistant: hi"],
  ],
];

test.each(exported)("%s", (_what, file, provider, ...chats) => {
  const found = readChatExport(file);
  expect(found?.provider).toBe(provider);
  expect(found!.chats.map(({ messages }) => messages.map(({ speaker, text }) => `${speaker}: ${text}`))).toEqual(chats);
  // A time of 0 means unknown and passes, since some of the generic cases carry no time.
  expect(found!.chats[0]!.messages[0]!.at || Date.parse(at)).toBe(Date.parse(at));
});

test("files come with their messages, and those that the archive lacks are named", () => {
  const attachments = [
    { id: "file-1", name: "fridge.jpg" },
    { id: "file-2", name: "oven.jpg" },
  ];
  // Only the file_3 in this address is used to search the archive. The picture has no name of its
  // own, so it takes that of the packed file.
  const painted = { content_type: "image_asset_pointer", asset_pointer: "sediment://file_3" };
  const mapping = {
    a: said("user", "hello", "", {}, { attachments }),
    b: said("tool", painted, "a"),
  };
  // The id lets the reader see that both files below hold the same chat, so one chat is expected
  // and not two.
  const chat = chatGPT(mapping, "c-1");
  const archive = {
    "conversations.json": chat,
    "conversations-000.json": chat,
    "file-1.dat": "a fridge",
    "file_3.png": "a stew",
  };
  const { chats } = readChatExport(zip(archive))!;
  const files = chats[0]!.messages.map((message) =>
    message.files!.map(({ name, unpack }) => `${name}: ${strFromU8(unpack()!)}`),
  );
  expect([chats.length, chats[0]!.missing, files]).toEqual([
    1,
    ["oven.jpg"],
    [["fridge.jpg: a fridge"], ["file_3.png: a stew"]],
  ]);
});

/** Copies of the value, each damaged in one place. */
function* damaged(value: unknown): Generator<unknown> {
  // The last one matters in a tree: put in place of node a, it is its own parent, and a walk to
  // the root without a limit would never end.
  yield* [null, 1e400, "", [], {}, [null], { parent: "a" }];
  if (typeof value !== "object" || value === null) return;
  for (const [key, inner] of Object.entries(value)) {
    for (const other of damaged(inner)) {
      // Each copy differs from the original in one place, and the original stays as it was. For {
      // a: [1] } this gives 21 copies: 7 for the whole, 7 for a and 7 for the 1.
      yield Array.isArray(value) ? value.with(Number(key), other) : { ...value, [key]: other };
    }
  }
}

test.each([
  ["ChatGPT", chatGPT({ a: said("user", "hello", "", {}, { content_references: [{ matched_text: "\ue200" }] }) })],
  ["Claude", claude(wrote("1", "0", "human", "hello"))],
  ["DeepSeek", deepSeek({ 1: piece("", ["REQUEST", "hello"]) })],
  ["Gemini", [did("Prompted hello", "<p>hi</p>", { titleUrl: "https://gemini.google.com/app/1a" })]],
  ["generic", [{ messages: [{ role: "user", content: "hello" }] }]],
])("whatever is damaged in one chat from %s, the next one is read", (_provider, [chat]) => {
  // The second chat needs its own text to be recognised by, and its own address, or Gemini's
  // entries would be joined into one chat.
  const whole = JSON.stringify(chat).replaceAll("hello", "whole").replaceAll("1a", "1b");
  for (const broken of damaged(chat)) {
    const found = readChatExport(bytes(`[${JSON.stringify(broken)},${whole}]`));
    const read = found?.chats.map(({ messages }) => messages.map(({ text }) => text).join());
    // The damaged value stands on both sides, so it shows up in the message when a case fails.
    expect({ broken, read }).toEqual({ broken, read: expect.arrayContaining([expect.stringMatching("whole")]) });
  }
});

const story = "# 米拉\n\n米拉画那些已经不存在的地方的地图，她住在海边。";
/**
 * The four ASCII characters have a zero byte each, always on the same side of the pair, which is
 * the hint of the byte order that textIn uses once the mark is cut off.
 */
const utf16 = Buffer.from(`\ufeff${story}`, "utf16le");
// In textIn, the last case fails as UTF-8, where all five accented letters are damaged, and then
// as GB18030, where one pair makes a letter and four don't: 1 is less than 4 * 10, so windows-1252
// is used. swap16 changes its buffer in place, hence the copy.
test.each([
  ["UTF-8 with a mark", Buffer.from(`\ufeff${story}`), story],
  ["UTF-8 with a letter cut in two", Buffer.from(story).subarray(0, -1), `${story.slice(0, -1)}\ufffd`],
  ["UTF-16", utf16, story],
  ["UTF-16 without a mark", utf16.subarray(2), story],
  ["UTF-16, the other way round", Buffer.from(utf16).swap16(), story],
  ["GB18030", Buffer.from("2320c3d7c0ad0a0ac3d7c0adbbadc4c7d0a9d2d1bead", "hex"), "# 米拉\n\n米拉画那些已经"],
  ["Windows in São Paulo", Buffer.from("Mira não é daqui, já é de lá.", "latin1"), "Mira não é daqui, já é de lá."],
])("a text in %s is read", (_encoding, content, text) => {
  expect(readPersona("mira.txt", content).instruction).toBe(text);
});

test.each([
  ["mira.md", bytes("# Mira Holt\n\nMira draws maps of places that no longer exist.")],
  ["mira.html", bytes("<h1>Mira Holt</h1><p>Mira draws maps of places that no longer exist.</p>")],
  [
    "mira.docx",
    zip({
      "word/document.xml":
        "<w:p><w:t>Mira Holt</w:t></w:p><w:p><w:t>Mira draws maps of places </w:t><w:t>that no longer exist.</w:t></w:p>",
    }),
  ],
])("%s has no chats, and tells of a character", (name, content) => {
  expect(readChatExport(content)).toBeUndefined();
  expect(readPersona(name, content)).toMatchObject({
    name: "Mira Holt",
    description: "Mira draws maps of places that no longer exist.",
    truncated: false,
  });
});

test("an archive that was cut off while it was loaded is refused, not broken on", () => {
  // A ZIP archive ends with a record of 22 bytes that leads to its directory. Cutting 30 removes
  // all of it, yet the first two bytes still mark the content as an archive, so readChatExport
  // doesn't take it for text.
  const content = zip({ "conversations.json": short("hello") }).subarray(0, -30);
  expect(readChatExport(content)).toBeUndefined();
  expect(readPersona("export.zip", content).isReadable).toBe(false);
});
