import { createClient } from "@connectrpc/connect";
import { createConnectTransport } from "@connectrpc/connect-node";
import { CompanionService } from "@/core/rpc/gen/companion/v1/companion_pb";
import { seededRandom, seedFrom } from "@/core/shared/random.testing";
import { wait } from "@/core/shared/waiting.testing";
import { systemClock, type Clock } from "@/platform/clock";
import { startServer, type TestServer } from "../../../../server";
import { characterCard } from "../../../../server/demo";
import { createConversation, isReplyRunning, type ConversationState } from "./conversation";

const ROUNDS = Number(process.env.OSTREL_THEATER_ROUNDS ?? 120);
const seed = seedFrom(process.env.OSTREL_THEATER_SEED);
const { random, below, oneOf } = seededRandom(seed);
/** Waits of seconds pass in milliseconds. */
const clock: Clock = { ...systemClock, setTimeout: (job, ms) => systemClock.setTimeout(job, ms / 500) };

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

async function openChat() {
  const { control } = server;
  control.setStoryPace({ piece: 1, picture: 4 });
  const account = control.createAccount();
  const cardId = control.addRoleplayCard(account.userId, characterCard("lighthouse"));
  let accessToken = "";
  const client = createClient(
    CompanionService,
    createConnectTransport({
      baseUrl: server.url,
      httpVersion: "1.1",
      interceptors: [
        (next) => (request) => {
          if (accessToken) request.header.set("Authorization", `Bearer ${accessToken}`);
          return next(request);
        },
      ],
    }),
  );
  ({ accessToken } = await client.login({ identifier: account.email, password: account.password }));
  const { id: chatId } = await client.createRoleplayChat({ cardId, requestId: cardId });

  let line = "";
  let requests = 0;
  const conversation = createConversation({
    cardId,
    chatId,
    client: () => client,
    clock,
    newId: () => `request-${++requests}`,
    holds: () => true,
    checkText: () => undefined,
    line: { read: () => line, write: (text) => (line = text) },
    tell: () => undefined,
  });
  return {
    client,
    place: { cardId, chatId },
    conversation,
    type: (text: string) => (line += text),
    line: () => line,
    /** As the composer does it: what was sent goes, what was typed behind it stays. */
    async send() {
      const sent = line;
      if (await conversation.send(sent)) line = line.startsWith(sent) ? line.slice(sent.length) : line;
    },
  };
}

function planTrouble() {
  if (random() < 0.5) return;
  const at = oneOf([
    "SendRoleplayMessage",
    "SendRoleplayMessage",
    "GetRoleplayMessages",
    "GetRoleplayDraft",
    "GenerateRoleplayDraft",
    "SelectRoleplayReply",
    "EditRoleplayMessage",
    "GetRoleplayCard",
  ]);
  const does = oneOf(["delay", "delay", "drop", "refuse", "lose_answer", "repeat"] as const);
  server.control.fault({ at, does, ms: below(15), code: oneOf(["unavailable", "internal", "aborted"]) });
}

test(`every line is stored once, and no version flips back (OSTREL_THEATER_SEED=${seed})`, async () => {
  const { client, place, conversation, type, line, send } = await openChat();
  const { store } = conversation;
  const flips: string[] = [];
  store.subscribe((state, before) => {
    for (const { id, swipeRevision } of state.messages) {
      const known = before.messages.find((message) => message.id === id);
      if (known && known.swipeRevision > swipeRevision) flips.push(`${id}: ${known.swipeRevision} to ${swipeRevision}`);
    }
  });
  const hide = conversation.show();
  const isAtRest = (state: ConversationState) =>
    state.initialReady && !state.busy && !state.pending && !isReplyRunning(state) && !state.imageRunning;
  const written: string[] = [];
  const write = () => {
    written.push(`<${written.length}>`);
    type(written.at(-1)!);
  };

  for (let round = 0; round < ROUNDS; round++) {
    planTrouble();
    const { messages } = store.getState();
    const latest = messages.at(-1);
    const dice = random();
    if (dice < 0.45) {
      if (!line() || random() < 0.5) write();
      const sending = send();
      // Letters that come while the line is on its way.
      if (random() < 0.3) write();
      if (random() < 0.8) await sending;
    } else if (dice < 0.55) void conversation.send("", "", latest);
    else if (dice < 0.65 && latest) void conversation.selectReply(latest, below(latest.swipeCount));
    else if (dice < 0.7) void conversation.generateImage(oneOf(messages));
    else if (dice < 0.75) void conversation.stop();
    else if (dice < 0.85 && latest?.role === "assistant") {
      conversation.edit(latest);
      void conversation.saveEdit(`edited ${round}`).then(() => conversation.edit());
    } else if (dice < 0.9) void conversation.older();
    else if (dice < 0.93) void conversation.refreshConversation();
    else void conversation.helpReply();
    await wait(below(8));
    if (random() < 0.6) await conversation.retryPending();
  }

  server.control.clearFaults();
  for (let waited = 0; !isAtRest(store.getState()); waited++) {
    if (waited > 1000)
      throw new Error(`Never at rest: ${JSON.stringify(store.getState().pending, (_, v) => String(v))}`);
    await conversation.retryPending();
    await wait(5);
  }
  await conversation.refreshConversation();
  hide();

  const stored: string[] = [];
  for (let beforeId: bigint | undefined = 0n, more = true; more;) {
    const page = await client.getRoleplayMessages({ ...place, beforeId });
    stored.unshift(...page.messages.filter(({ role }) => role === "user").map(({ text }) => text));
    [beforeId, more] = [page.messages[0]?.id, page.hasOlder];
  }
  const everywhere = [...stored, line()].join("");
  const counts = written.map((text) => everywhere.split(text).length - 1);
  expect(written.filter((_, place) => counts[place] !== 1)).toEqual([]);
  expect(flips).toEqual([]);
  expect(written.length).toBeGreaterThan(ROUNDS / 10);
});
