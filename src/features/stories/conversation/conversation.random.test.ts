/*
 * Plays a long random chat against the server code to check that no line of the user is lost or
 * sent twice, and that no message returns to an older revision. `connect` puts a faulty connection
 * in front of the server, `openChat` adds an app that can be ended and started again, and `play`
 * performs the random actions, waits until everything is settled and reads what the server stored.
 * Waiting runs on fake timers, which the test moves forward.
 */
import { create, type DescMethodUnary } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import { CompanionService } from "@/core/rpc/gen/companion/v1/companion_pb";
import { seededRandom, seedFrom } from "@/core/shared/random.testing";
import { wait } from "@/core/shared/waiting.testing";
import { systemClock } from "@/platform/clock";
import { Companion } from "../../../../server/companion";
import { characterCard } from "../../../../server/demo/stories";
import { roleplay } from "../../../../server/features/roleplay";
import { addCard, pace } from "../../../../server/features/roleplay/theater";
import { createConversation } from "./conversation";
import { isReplyRunning, type ConversationState, type SentLine } from "./story";

const ROUNDS = Number(process.env.OSTREL_STORY_ROUNDS ?? 600);
/**
 * The seed is part of the test's name, so a failed run can be repeated by setting it in the
 * environment.
 */
const seed = seedFrom(process.env.OSTREL_STORY_SEED);
const { random, below, oneOf } = seededRandom(seed);

/**
 * The real server code behind a connection that fails at random. The test controls the clock, so the same seed repeats
 * the same run.
 */
function connect() {
  const server = new Companion({});
  Object.assign(pace(server), { piece: 300, picture: 2000 });
  const account = server.addAccount("", { email: "" } as never);
  const cardId = addCard({ server, account }, Buffer.from(characterCard("lighthouse"), "base64")).id;
  // The share of calls that get a fault. At 0 there are none, since `random()` is never below 0.
  let trouble = 0;

  // The place of each fault decides what the server knows. "drop" and "refuse" come before the
  // work, so nothing is done. "lose answer" comes after it: the work is done, but the app sees the
  // same error as for "drop". "repeat" does the work twice, and "slow" only delays it.
  async function call(
    { localName, input, output }: DescMethodUnary,
    given: Record<string, unknown>,
    hungUp: AbortSignal,
  ) {
    const answer = async () => {
      const work = roleplay.calls![localName as keyof typeof roleplay.calls] as (...given: unknown[]) => object;
      return create(output, (await work(create(input, given as never), { server, account })) as never);
    };
    await wait(below(200));
    const fault = random() < trouble ? oneOf(["slow", "drop", "refuse", "lose answer", "repeat"]) : "";
    if (fault === "slow") await wait(below(8000));
    // The call was cancelled before it reached the server, so nothing is done.
    if (hungUp.aborted) throw new ConnectError("broken off", Code.Canceled);
    if (fault === "drop") throw new ConnectError("broken line", Code.Unavailable);
    if (fault === "refuse")
      throw new ConnectError("refused", oneOf([Code.Internal, Code.Aborted, Code.FailedPrecondition]));
    // The first result is thrown away, as if the same request had arrived twice.
    if (fault === "repeat") await answer();
    const result = await answer();
    await wait(below(200));
    if (fault === "lose answer") throw new ConnectError("broken line", Code.Unavailable);
    return result;
  }
  /** Calls that are broken off, or whose app has ended, don't wait for the server. */
  const clientOf = (app: AbortSignal) =>
    Object.fromEntries(
      CompanionService.methods.map((method) => [
        method.localName,
        (given: Record<string, unknown>, options?: { signal?: AbortSignal }) => {
          // Broken off by the end of the app or by the call's own signal. Without a signal of its
          // own, the app's stands in both places.
          const hungUp = AbortSignal.any([app, options?.signal ?? app]);
          const end = new Promise<never>((_, reject) =>
            hungUp.addEventListener("abort", () => reject(new ConnectError("broken off", Code.Canceled))),
          );
          // Losing the race doesn't stop `call`. If it's already past its check of `hungUp`, the
          // server still does the work, though the app is told that the call was broken off.
          return Promise.race([call(method as DescMethodUnary, given, hungUp), end]);
        },
      ]),
    ) as unknown as CompanionClient;
  return { clientOf, cardId, setTrouble: (share: number) => void (trouble = share) };
}

async function openChat() {
  const { clientOf, cardId, setTrouble } = connect();
  const client = clientOf(new AbortController().signal);
  const { id: chatId } = await client.createRoleplayChat({ cardId, requestId: cardId });
  // These variables live outside `startApp`, like storage that outlasts the app. A new app finds
  // the typed line and the unfinished send, and the counter goes on, so it doesn't use a request
  // id again.
  let line = "";
  let sent: SentLine | undefined;
  let requests = 0;
  let app = new AbortController();

  function startApp() {
    app.abort();
    const { signal } = (app = new AbortController());
    // False as soon as the next app starts. The writes to `line` and `sent` below check it, so a
    // late answer to the old app can't change what the new one works with.
    const holds = () => !signal.aborted;
    const appClient = clientOf(signal);
    const conversation = createConversation({
      cardId,
      chatId,
      client: () => appClient,
      clock: systemClock,
      newId: () => `request-${++requests}`,
      holds,
      checkText: () => undefined,
      line: { read: () => line, write: (text) => void (holds() && (line = text)) },
      keepSent: (kept) => void (holds() && (sent = kept)),
      tell: () => undefined,
    });
    // Takes up the send that the previous app left unfinished.
    if (sent) conversation.resume(sent);
    return {
      conversation,
      /** Like the composer: removes the sent text and keeps what was typed behind it. */
      async send() {
        const text = line;
        const isTaken = await conversation.send(text);
        // The line may have grown during the call. If marker 0 was sent and marker 1 was typed
        // meanwhile, cutting off the length of the sent text leaves marker 1.
        if (isTaken && holds() && line.startsWith(text)) line = line.slice(text.length);
      },
    };
  }
  return {
    client,
    setTrouble,
    startApp,
    place: { cardId, chatId },
    type: (text: string) => (line += text),
    line: () => line,
  };
}

async function play() {
  const { client, setTrouble, startApp, place, type, line } = await openChat();
  const flips: string[] = [];
  function start() {
    const app = startApp();
    app.conversation.store.subscribe((state, before) => {
      for (const { id, swipeRevision } of state.messages) {
        const known = before.messages.find((message) => message.id === id);
        // A message that wasn't there before has nothing to be compared with. Equal revisions are
        // fine, and only a step down is noted.
        if (known && known.swipeRevision > swipeRevision)
          flips.push(`${id}: ${known.swipeRevision} to ${swipeRevision}`);
      }
    });
    return { ...app, hide: app.conversation.show() };
  }
  let { conversation, send, hide } = start();
  const isAtRest = (state: ConversationState) =>
    state.initialReady && !state.busy && !state.pending && !isReplyRunning(state) && !state.imageRunning;
  const written: string[] = [];
  const write = () => {
    // Each piece of text is a running number in angle brackets. The brackets keep 1 from being
    // found inside 12 when the pieces are counted.
    written.push(`<${written.length}>`);
    type(written.at(-1)!);
  };

  for (let round = 0; round < ROUNDS; round++) {
    // Two of the four choices are 0, so calm rounds alternate with bad ones and the chat can make
    // progress.
    setTrouble(oneOf([0, 0, 0.2, 0.7]));
    if (random() < 0.04) {
      // The app is ended, whatever is on its way.
      hide();
      // The three variables now belong to the new app, and the following rounds act on it alone.
      ({ conversation, send, hide } = start());
      if (random() < 0.5) await wait(below(1000));
    }
    const { messages } = conversation.store.getState();
    const latest = messages.at(-1);
    const dice = random();
    // One draw chooses the action. A branch whose further condition fails passes the draw on: 0.6
    // without any message ends at `stop`, and 0.8 with a user's message as the latest at `older`.
    if (dice < 0.45) {
      if (!line() || random() < 0.5) write();
      const sending = send();
      // Letters that come while the line is on its way.
      if (random() < 0.3) write();
      // In the other cases the round goes on while the line is being sent, so later actions
      // overlap with it.
      if (random() < 0.8) await sending;
    } else if (dice < 0.55) void conversation.send("", "", latest);
    else if (dice < 0.65 && latest) void conversation.selectReply(latest, below(latest.swipeCount));
    else if (dice < 0.7 && latest) void conversation.generateImage(oneOf(messages));
    else if (dice < 0.75) void conversation.stop();
    else if (dice < 0.85 && latest?.role === "assistant") {
      conversation.edit(latest);
      // Only replies of the assistant are edited, so the user's lines stay countable at the end.
      void conversation.saveEdit(`edited ${round}`).then(() => conversation.edit());
    } else if (dice < 0.9) void conversation.older();
    else if (dice < 0.93) void conversation.refreshConversation();
    else void conversation.helpReply();
    await wait(below(3000));
    if (random() < 0.4) await conversation.retryPending();
  }

  // From here on no faults are added, so whatever is pending must come to an end. After 101 tries,
  // a second apart, the chat counts as stuck.
  setTrouble(0);
  const state = conversation.store.getState;
  for (let waited = 0; !isAtRest(state()); waited++) {
    if (waited > 100) throw new Error(`Never at rest: ${JSON.stringify(state().pending, (_, v) => String(v))}`);
    await conversation.retryPending();
    await wait(1000);
  }
  await conversation.refreshConversation();
  hide();

  const stored: string[] = [];
  // Reads the chat from the server and not from the app's copy. The pages go back in time, so each
  // is put in front of those before it.
  for (let beforeId: bigint | undefined = 0n, more = true; more;) {
    const page = await client.getRoleplayMessages({ ...place, beforeId });
    stored.unshift(...page.messages.filter(({ role }) => role === "user").map(({ text }) => text));
    [beforeId, more] = [page.messages[0]?.id, page.hasOlder];
  }
  return { written, flips, stored, left: line() };
}

test(`every line is said once, and no version flips back (OSTREL_STORY_SEED=${seed})`, async () => {
  jest.useFakeTimers();
  let isOver = false;
  // The flag is set on failure too. The loop below then ends, and awaiting `playing` reports the
  // error.
  const playing = play().finally(() => (isOver = true));
  while (!isOver) await jest.advanceTimersByTimeAsync(100);
  const { written, flips, stored, left } = await playing;
  // A line that was never sent is still in `left`, so it counts as present and not as lost.
  const everywhere = [...stored, left].join("");
  // A marker that occurs twice splits the text into 3 parts, and 3 - 1 = 2. So 0 means lost and 2
  // means said twice.
  const counts = written.map((text) => everywhere.split(text).length - 1);
  expect(written.filter((_, place) => counts[place] !== 1)).toEqual([]);
  expect(flips).toEqual([]);
  // Without this, a run in which hardly anything was sent would pass too. With 600 rounds, more
  // than 30 stored lines are needed.
  expect(stored.length).toBeGreaterThan(ROUNDS / 20);
});
