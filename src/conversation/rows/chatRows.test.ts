import type { ChatMessage } from "@/data/projections/chatMessage";
import { findPreviousUserMessage, initialChatRowIdentity, projectChatRows, type ChatRowStream } from "./chatRows";

const aMessage = (id: string, role: "user" | "assistant", clientMessageId = "") =>
  ({ id, role, client_message_id: clientMessageId }) as ChatMessage;
const quiet: ChatRowStream = { active: false, requestId: "", assistantMessageId: "" };

/** Computes the rows for several states of a chat, one after the other, as the list does. */
function rowKeys(...steps: [ChatMessage[], Partial<ChatRowStream>][]) {
  let identity = initialChatRowIdentity;
  return steps.map(([messages, stream]) => {
    const projection = projectChatRows(messages, { ...quiet, ...stream }, identity);
    identity = projection.identity;
    return projection.rows.map((row) => row.key);
  });
}

test("a message keeps its row from sending to stored, and its reply from streaming to stored", () => {
  const sending = aMessage("pending-r1", "user", "r1");
  const stored = aMessage("7", "user", "r1");
  const reply = aMessage("8", "assistant");
  const keys = ["user:r1", "reply:r1"];
  expect(
    rowKeys(
      [[sending], { active: true, requestId: "r1" }],
      [[stored], { active: true, requestId: "r1", assistantMessageId: "8" }],
      [[stored, reply], { active: true, requestId: "r1", assistantMessageId: "8" }],
      [[stored, reply], { requestId: "r1", assistantMessageId: "8" }],
      [[stored, reply], {}],
      [[stored], {}],
      [[stored, reply], {}],
    ),
  ).toEqual([keys, keys, keys, keys, keys, ["user:r1"], ["user:r1", "message:8"]]);
});

test("typing that starts before its request is known keeps its first key; the next reply gets one of its own", () => {
  const question = aMessage("7", "user");
  expect(
    rowKeys(
      [[question], { active: true }],
      [[question], { active: true, requestId: "r1" }],
      [[question], {}],
      [[question], { active: true, requestId: "r2" }],
    ).map((keys) => keys[1]),
  ).toEqual(["reply:7", "reply:7", undefined, "reply:r2"]);
  expect(rowKeys([[], { active: true }], [[], {}], [[], { active: true, requestId: "r1" }])).toEqual([
    ["reply:initial"],
    [],
    ["reply:r1"],
  ]);
});

test("rows whose message didn't change stay the same objects", () => {
  const [question, answer] = [aMessage("1", "user"), aMessage("2", "assistant")];
  const before = projectChatRows([question, answer], quiet, initialChatRowIdentity);
  const edited = { ...answer, text: "new" };
  const after = projectChatRows([question, edited], { ...quiet, active: true }, before.identity);
  expect(after.rows[0]).toBe(before.rows[0]);
  expect(after.rows[1]).not.toBe(before.rows[1]);
});

test.each<[string, string[], boolean, string[] | undefined]>([
  ["the question above the topmost visible one", ["3", "4", "5"], false, ["3", "1"]],
  ["only answers visible", ["4"], false, ["4", "3"]],
  ["only the streaming reply visible", [], true, ["6", "5"]],
  ["nothing visible", [], false, undefined],
  ["no earlier question", ["1", "2"], false, ["1", ""]],
])("previous user message: %s", (_, visible, typing, expected) => {
  const messages = ["1", "2", "3", "4", "5", "6"].map((id) => aMessage(id, Number(id) % 2 ? "user" : "assistant"));
  const found = findPreviousUserMessage(messages, visible, typing);
  expect(found && [found.anchorMessageId, found.targetMessageId]).toEqual(expected);
});
