/*
 * Checks how a hippocampus copes with lost answers, refusals and double taps, using a fake client
 * and a fake clock. `open` builds a small server in memory whose fields the tests change between
 * calls: `failure` spoils the next answer and `isDeaf` makes sent texts vanish. The tests then
 * compare the view with what the server has stored and with the request ids it has seen.
 */
import { create } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import {
  HippocampusStateSchema,
  UserErrorDetailSchema,
  type HippocampusState,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { createFakeClock } from "@/platform/clock.testing";
import { openHippocampus } from "./hippocampus.testing";

/**
 * Leaves open whether the server has carried out the request, unlike `refused`, which is a
 * definite no with a reason.
 */
const lost = new ConnectError("no answer", Code.Unavailable);
const refused = new ConnectError("no", Code.FailedPrecondition, undefined, [
  { desc: UserErrorDetailSchema, value: { reason: "hippocampus.versionChanged" } },
]);

/** A being whose server keeps the turns it gets; `failure` is what becomes of the next answer. */
function open() {
  const turns: { id: string; userText: string; status: string }[] = [];
  const server = { turns, failure: undefined as unknown, isDeaf: false, requestIds: [] as string[] };
  const state = (): HippocampusState => create(HippocampusStateSchema, { version: "1", turns });
  // Takes the failure away before throwing it, so it hits a single call. A reload right after a
  // failed send therefore succeeds.
  const answer = async () => {
    const { failure } = server;
    server.failure = undefined;
    if (failure) throw failure;
    return state();
  };
  const client = {
    getHippocampus: answer,
    sendLoomMessage({ requestId, text }: { requestId: string; text: string }) {
      server.requestIds.push(requestId);
      // The turn is stored before `answer` can throw. With `failure` set, this is a request that
      // was carried out but whose answer got lost; with `isDeaf` as well, it never arrived.
      if (!server.isDeaf) turns.push({ id: requestId, userText: text, status: "answered" });
      return answer();
    },
    resolveLoomChange({ turnId }: { turnId: string }) {
      server.requestIds.push(turnId);
      return answer();
    },
  } as unknown as CompanionClient;
  const clock = createFakeClock();
  const { hippocampus } = openHippocampus("7", client, clock);
  return { server, hippocampus, clock, view: hippocampus.store.getState };
}

test("what a short outage has kept away comes by itself", async () => {
  const { server, hippocampus, clock, view } = open();
  hippocampus.follow();
  server.failure = lost;
  await hippocampus.reload();
  expect(view().loadFailure).not.toBe("");
  // Moves the fake time far enough for the retry to run, without a second call of `reload` by the
  // test.
  await clock.advance(6_000);
  expect(view()).toMatchObject({ loadFailure: "", data: { version: "1" } });
});

test("a send whose answer got lost counts once the server lists it, and leaves no failure behind", async () => {
  const { server, hippocampus, view } = open();
  await hippocampus.reload();
  server.failure = lost;
  // The send resolves with true although its answer was an error, because the turn is found in the
  // state that the server lists afterwards.
  expect(await hippocampus.send("Be brief")).toBe(true);
  expect(view()).toMatchObject({ message: "", activeAction: "", pendingSend: undefined });
  expect(server.turns).toHaveLength(1);
});

test("a send that never arrived goes out again as the same request; a refused one as a new one", async () => {
  const { server, hippocampus, view } = open();
  await hippocampus.reload();
  // The text isn't stored and the answer fails, so the server's list gives no sign of the turn and
  // its outcome counts as failed.
  Object.assign(server, { isDeaf: true, failure: lost });
  expect(await hippocampus.send("Be brief")).toBe(false);
  expect(view().message).not.toBe("");
  // The second attempt still carries the first id. Its refusal settles that request, so the third
  // attempt needs an id of its own.
  server.failure = refused;
  expect(await hippocampus.send("Be brief")).toBe(false);
  server.isDeaf = false;
  expect(await hippocampus.send("Be brief")).toBe(true);
  // The ids follow the pattern a, a, b. Reusing the first one after a lost answer lets the server
  // recognise the repetition.
  const [first, second, third] = server.requestIds;
  expect(second).toBe(first);
  expect(third).not.toBe(first);
});

test("two quick taps decide once", async () => {
  const { server, hippocampus } = open();
  await hippocampus.reload();
  // Both calls start before either has ended, so the second one has to notice the running action
  // by itself.
  await Promise.all([hippocampus.decide("confirm", "1"), hippocampus.decide("confirm", "1")]);
  expect(server.requestIds).toEqual(["1"]);
});
