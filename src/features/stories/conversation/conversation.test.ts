/*
 * Checks how a conversation copes with late, lost and repeated answers from the server. The client
 * made in `open` puts its calls into a list, from which `next` takes them by name, so a test can
 * fail a call or answer an older one after a newer one. Reads of the chat go through the same
 * list, and a step that waits for one goes on when `answerRefresh` supplies a page. The tests then
 * compare the store, the composer text and what the user was told.
 */
import { create } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import { GetRoleplayMessagesResponseSchema, RoleplayMessageSchema } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { createFakeClock } from "@/platform/clock.testing";
import { createConversation } from "./conversation";

type Call = { name: string; request: Record<string, unknown>; answer(value?: unknown): void; fail(code: Code): void };

/**
 * `values` is spread last, so a test can override the defaults, for instance with the `requestId`
 * by which a sent line is recognised.
 */
const message = (id: number, values = {}) =>
  create(RoleplayMessageSchema, {
    id: BigInt(id),
    role: "assistant",
    status: "done",
    text: `Message ${id}`,
    ...values,
  });
const page = (messages = [message(1)], values = {}) =>
  create(GetRoleplayMessagesResponseSchema, { messages, ...values });

/** A conversation whose every answer comes when the test gives it. */
async function open() {
  const clock = createFakeClock();
  const calls: Call[] = [];
  const told: string[] = [];
  let line = "";
  const client = new Proxy({} as CompanionClient, {
    // Whatever method is asked for becomes a function that records its call and returns an open
    // promise, so no method has to be listed here.
    get: (_, name: string) => (request: Call["request"], options?: { signal?: AbortSignal }) =>
      new Promise((resolve, reject) => {
        const fail = (code: Code) => reject(new ConnectError("refused", code));
        // An aborted call must reject as a real one would: `settleLine` aborts a running send, and
        // `carryOut` ends only when that promise settles.
        options?.signal?.addEventListener("abort", () => fail(Code.Canceled));
        calls.push({ name, request, answer: resolve, fail });
      }),
  });
  const conversation = createConversation({
    cardId: "card",
    chatId: "chat",
    client: () => client,
    clock,
    // Counts the calls that are open at that moment, so an id can come up again once calls have
    // been taken from the list.
    newId: () => `request-${calls.length}`,
    holds: () => true,
    checkText: () => undefined,
    line: { read: () => line, write: (text) => (line = text) },
    keepSent: () => undefined,
    tell: (_, text) => told.push(text),
  });
  const settle = () => clock.advance(0);
  /** Takes the oldest open call of that name. */
  async function next(name: string): Promise<Call> {
    await settle();
    // An answered call leaves the list, so a test can compare `calls` with an empty array to show
    // that nothing more was requested.
    const place = calls.findIndex((call) => call.name === name);
    if (place < 0) throw new Error(`No ${name} among ${calls.map((call) => call.name).join()}`);
    return calls.splice(place, 1)[0]!;
  }
  // Answers one read of the chat. The card is answered only if it was asked for, whereas a missing
  // request for messages makes `next` throw.
  async function answerRefresh(messages = page()) {
    await settle();
    const card = calls.findIndex(({ name }) => name === "getRoleplayCard");
    if (card >= 0) calls.splice(card, 1)[0]!.answer({ id: "card", name: "Odette" });
    (await next("getRoleplayMessages")).answer(messages);
    await settle();
  }
  // The first read has to be answered here, so that each test starts with message 1 in the store.
  conversation.show();
  await answerRefresh();
  const state = () => conversation.store.getState();
  return {
    conversation,
    state,
    clock,
    calls,
    told,
    next,
    settle,
    answerRefresh,
    type: (text: string) => (line = text),
    line: () => line,
  };
}

test("any number of refreshes during one lead to one more, and an answer of the user's own outlives it", async () => {
  const { conversation, state, calls, next, settle, answerRefresh } = await open();
  // These aren't awaited, because their reads end only when the pages below are supplied. The
  // first page answers the running read, the second the single read that stands for the other
  // calls.
  for (let count = 0; count < 4; count++) void conversation.refreshConversation();
  await answerRefresh();
  await answerRefresh();
  expect(calls).toEqual([]);

  // This read is requested before the selection but answered after it. Its page still says
  // "Message 1", which must not replace the version that the selection brought.
  const stale = conversation.refreshConversation();
  void conversation.selectReply(state().messages[0], 1);
  (await next("selectRoleplayReply")).answer(message(1, { text: "Second version", swipeIndex: 1, swipeRevision: 2n }));
  await settle();
  await answerRefresh(page([message(1)]));
  await stale;
  expect(state().messages[0]!.text).toBe("Second version");
});

test("a draft grows in the composer, gives way to the user, and its loss is no lost chat", async () => {
  const { conversation, state, clock, told, next, settle, answerRefresh, type, line } = await open();
  // The text has to be typed first, because `helpReply` takes its prefix from the composer. The
  // refresh comes next, since the draft is polled only after the chat was read.
  async function begin(text: string) {
    type(text);
    void conversation.helpReply();
    (await next("generateRoleplayDraft")).answer({});
    await answerRefresh();
  }
  await begin("I open");
  (await next("getRoleplayDraft")).answer({ text: "I open the", status: "running" });
  await settle();
  expect(line()).toBe("I open the");
  type("I open the window");
  // Nothing in the test asks for the next read; the passing time has to bring it.
  await clock.advance(2000);
  await answerRefresh();
  (await next("getRoleplayDraft")).answer({ text: "I open the door.", status: "done" });
  await settle();
  expect(line()).toBe("I open the window");
  expect(state().pending).toBeUndefined();

  await begin("Wait");
  (await next("getRoleplayDraft")).answer({ text: "", status: "failed", errorKey: "" });
  await settle();
  expect(line()).toBe("Wait");

  await begin("Wait");
  // The server had accepted this draft, so "not found" means that it is lost. `followDraft` ends
  // the request itself instead of passing the failure on, and `isGone` stays false. Together with
  // the failed draft above, that makes two messages to the user.
  (await next("getRoleplayDraft")).fail(Code.NotFound);
  await settle();
  expect(state()).toMatchObject({ isGone: false, draftRunning: false, pending: undefined });
  expect(line()).toBe("Wait");
  expect(told).toHaveLength(2);
});

test("an unconfirmed line goes out again unchanged, and once it is found only what came behind it stays", async () => {
  const { conversation, state, next, settle, answerRefresh, type, line } = await open();
  type("Hello");
  const sent = conversation.send("Hello");
  const first = await next("sendRoleplayMessage");
  first.fail(Code.DeadlineExceeded);
  // The send resolves before the chat is read again, so this can be awaited before the refresh is
  // answered.
  expect(await sent).toBe(false);
  await answerRefresh();
  expect(state().awaitingRetry).toBe(true);
  type("Hello there");
  // The line in doubt holds this request up. If it were let through, it would replace the pending
  // line at once, and `retryPending` would no longer find the line.
  void conversation.generateImage(state().messages[0]);
  void conversation.retryPending();
  const second = await next("sendRoleplayMessage");
  expect(second.request).toEqual(first.request);
  // The chat is read while the second try is still running. The page contains the request's id, so
  // the line is settled and its call aborted. `send` then removes "Hello" from "Hello there", and
  // trimming leaves "there".
  void conversation.refreshConversation();
  await answerRefresh(
    page([message(1), message(2, { role: "user", text: "Hello", requestId: first.request.requestId })]),
  );
  await settle();
  expect(line()).toBe("there");
  expect(state()).toMatchObject({ awaitingRetry: false, pending: undefined });
});

test("a late answer to one edit leaves the next one open", async () => {
  const { conversation, state, next, settle, answerRefresh } = await open();
  void conversation.refreshConversation();
  await answerRefresh(page([message(1), message(2)]));
  const [one, other] = state().messages;
  conversation.edit(one);
  void conversation.saveEdit("New text");
  // The other message is opened while the first save is still on its way, so the answer below
  // belongs to an edit that is no longer the open one.
  conversation.edit(other);
  (await next("editRoleplayMessage")).answer(message(1, { text: "New text" }));
  await settle();
  expect(state().edited).toBe(other);
  expect(state().messages[0]!.text).toBe("New text");
});

test("what the chat shows as done needs no further try, though its answer got lost", async () => {
  const { conversation, state, next, answerRefresh, told } = await open();
  void conversation.generateImage(state().messages[0]);
  (await next("generateRoleplayImage")).fail(Code.Unknown);
  // No picture was running before the request, so a running one now counts as the requested one.
  // The pending request is cleared before `keep` would report the failure, and `told` stays empty.
  await answerRefresh(page([message(1)], { imageRunning: true }));
  expect(state()).toMatchObject({ pending: undefined, awaitingRetry: false });

  void conversation.selectReply(state().messages[0], 1);
  (await next("selectRoleplayReply")).fail(Code.Unknown);
  // The selection asked for index 1, and the message now shows index 1, which settles it without
  // an answer.
  await answerRefresh(page([message(1, { swipeIndex: 1 })]));
  expect(state()).toMatchObject({ pending: undefined, awaitingRetry: false });
  expect(told).toEqual([]);
});

test("a line that never arrived gives way to what was written in its place, and one that did arrive doesn't", async () => {
  const { conversation, next, settle, answerRefresh, type, line, told } = await open();
  // Leaves a line in doubt: its call fails without telling whether it arrived, and the page read
  // afterwards doesn't contain it. The user is told once each time.
  const lose = async (text: string) => {
    type(text);
    void conversation.send(text);
    const call = await next("sendRoleplayMessage");
    call.fail(Code.Unavailable);
    await answerRefresh();
    return call.request.requestId as string;
  };
  await lose("Hello");
  type("Goodbye");
  const isTaken = conversation.send("Goodbye");
  // This page answers the read that `takeBack` starts. "Hello" isn't in it, so that line is
  // dropped and "Goodbye" goes out as a request of its own.
  await answerRefresh();
  const call = await next("sendRoleplayMessage");
  expect(call.request.text).toBe("Goodbye");
  call.answer({});
  await answerRefresh();
  expect(await isTaken).toBe(true);

  const requestId = await lose("Hello");
  type("Hello and more");
  const again = conversation.send("Hello and more");
  // Here the page does contain the earlier line. Its text is cut from the composer, "Hello and
  // more" becomes "and more", and `send` resolves with false without sending the rest.
  await answerRefresh(page([message(1), message(2, { role: "user", text: "Hello", requestId })]));
  expect(await again).toBe(false);
  await settle();
  expect([line(), told.length]).toEqual(["and more", 2]);
});
