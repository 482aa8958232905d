import type { ChatMessage } from "@/data/projections/chatMessage";
import type { ReplyFailure } from "@/data/realtime/realtimeStore";
import {
  chatStatus,
  isReplacementOver,
  mergeMessages,
  storedFailure,
  type ChatSources,
  type ReplyOutline,
  type ReplyReplacement,
} from "./chatView";

const aMessage = (id: string, values: Partial<ChatMessage> = {}) =>
  ({ id, role: "user", client_message_id: "", attachments: [], ...values }) as unknown as ChatMessage;
const question = aMessage("10", { client_message_id: "r1" });
const reply = aMessage("11", { role: "assistant" });
const sending = aMessage("pending-r1", { client_message_id: "r1", delivery_status: "sending" });
const stream = (values: Partial<ReplyOutline> = {}) =>
  ({ request_id: "r1", hasText: true, done: false, ...values }) as ReplyOutline;

const sources = (values: Partial<ChatSources> = {}): ChatSources => ({
  stored: [],
  pendingMessage: undefined,
  pendingDraft: undefined,
  stream: undefined,
  ui: undefined,
  stoppingRequestId: "",
  replacement: null,
  storeFailure: undefined,
  ...values,
});

/** What the user sees at each step of sending a message, in whatever order the parts arrive. */
test.each<[string, Partial<ChatSources>, string[], boolean, boolean]>([
  ["on its way", { pendingMessage: sending }, ["pending-r1"], false, true],
  ["accepted", { pendingMessage: sending, ui: { typing: true } }, ["pending-r1"], false, true],
  [
    "stored, the being is typing",
    { stored: [question], pendingMessage: sending, ui: { typing: true } },
    ["pending-r1"],
    false,
    true,
  ],
  ["stored, the reply streams", { stored: [question], pendingMessage: sending, stream: stream() }, ["10"], true, true],
  [
    "the reply streams before the row is there",
    { pendingMessage: sending, stream: stream() },
    ["pending-r1"],
    false,
    true,
  ],
  [
    "the reply is stored, its stream not gone yet",
    { stored: [question, reply], stream: stream({ done: true, assistant_message_id: "11" }) },
    ["10", "11"],
    false,
    true,
  ],
  ["done", { stored: [question, reply] }, ["10", "11"], false, false],
  [
    "stored without a reply, the copy not gone yet",
    { stored: [question], pendingMessage: sending },
    ["10"],
    false,
    false,
  ],
  ["failed", { pendingMessage: { ...sending, delivery_status: "failed" } }, ["pending-r1"], false, false],
])("%s", (_name, given, ids, showTyping, requestInFlight) => {
  const status = chatStatus(sources(given));
  const pending = status.showPending ? given.pendingMessage : undefined;
  const merged = mergeMessages(given.stored ?? [], pending, status.storedCopy, null);
  expect([merged.map(({ id }) => id), status.showTyping, status.requestInFlight]).toEqual([
    ids,
    showTyping,
    requestInFlight,
  ]);
});

test("a being that hasn't said a word yet can be stopped, unless another reply is being made", () => {
  const thinking = sources({ stored: [question], ui: { typing: true } });
  const replacement: ReplyReplacement = { replacedReplyId: "11", question };
  expect(chatStatus(thinking)).toMatchObject({ currentRequestId: "r1", showStopReply: true });
  expect(chatStatus({ ...thinking, replacement }).showStopReply).toBe(false);
  expect(chatStatus({ ...thinking, stored: [question, reply] }).showStopReply).toBe(false);
});

test("a copy stored without a client id is known by its attachments, never by having none", () => {
  const file = (id: string) => ({ client_attachment_id: id }) as ChatMessage["attachments"][0];
  const withFiles = { ...sending, attachments: [file("a"), file("b")] };
  const copy = (pendingMessage: ChatMessage, ...files: string[]) =>
    chatStatus(sources({ pendingMessage, stored: [aMessage("10", { attachments: files.map(file) })] })).storedCopy?.id;
  expect([copy(withFiles, "b", "a"), copy(withFiles, "a"), copy(sending)]).toEqual(["10", undefined, undefined]);
});

test("while a reply is made anew the old one is hidden and its question stays with its newest words, also when the server took it away", () => {
  const replacement: ReplyReplacement = { replacedReplyId: "11", question };
  const idsOf = (stored: ChatMessage[]) => mergeMessages(stored, undefined, undefined, replacement).map(({ id }) => id);
  expect([idsOf([question, reply]), idsOf([]), idsOf([aMessage("12")])]).toEqual([["10"], ["10"], ["12"]]);

  const edited = { ...question, text: "Another question" };
  const afterEdit = mergeMessages([question, reply], undefined, undefined, { replacedReplyId: "11", question: edited });
  expect(afterEdit).toEqual([edited]);

  const isOver = (values: Partial<ChatSources>) => isReplacementOver(sources({ replacement, ...values }));
  const newReply = aMessage("13", { role: "assistant" });
  expect([
    isOver({ stored: [question, reply] }),
    isOver({ stored: [question, newReply], stream: stream({ done: true }) }),
    isOver({ stored: [question, newReply] }),
    isOver({ stored: [question], storeFailure: {} as ReplyFailure }),
  ]).toEqual([false, false, true, true]);
});

test("an unchanged list keeps its identity, or a streamed piece would redraw every row", () => {
  const stored = [question, reply];
  expect(mergeMessages(stored, undefined, undefined, null)).toBe(stored);
});

test.each([
  ["phone.asrNoSpeech", false, []],
  ["phone.asrConfiguration", false, ["contact_support"]],
  ["phone.asrTimeout", true, ["retry"]],
  ["APP-IMAGE-003", true, ["retry", "contact_support"]],
])("a stored failure %s", (code, retryable, actions) => {
  const failed = aMessage("10", { asr_error_code: code, asr_request_id: "r9" });
  expect(storedFailure(failed)).toMatchObject({ requestId: "r9", retryable, actions });
});
