/*
 * Plays a long random session of one user against a real test server while calls are delayed,
 * dropped, repeated, refused or lose their answers. The setup creates an account with one being,
 * logs in and keeps the authorised client for the test. Each round may plan a fault and then does
 * one thing: send a wish, decide a turn, take a test or add a memory from elsewhere. What the user
 * asked for is noted on the side in `wishes`, `decided` and `paidTests`. At the end these notes
 * must match the server's turns, persona, test history and balance.
 */
import { getCompanionClient, type CompanionClient } from "@/core/rpc/client";
import { applyClientSettings } from "@/core/settings/clientSettings";
import { seededRandom, seedFrom } from "@/core/shared/random.testing";
import { wait } from "@/core/shared/waiting.testing";
import { systemClock } from "@/platform/clock";
import { env } from "@/platform/env";
import { startServer, type TestServer } from "../../../../server";
import { openHippocampus } from "./hippocampus.testing";
import type { LoomDecision } from ".";

const ROUNDS = Number(process.env.OSTREL_LOOM_ROUNDS ?? 100);
/**
 * The seed also stands in the test's name, so a failed run can be started again with the same
 * sequence of random draws.
 */
const seed = seedFrom(process.env.OSTREL_LOOM_SEED);
const { random, below, oneOf } = seededRandom(seed);

let server: TestServer;
let client: CompanionClient;
let account: { userId: string; email: string; password: string };
let beingId: string;

beforeAll(async () => {
  server = await startServer();
  // Must come before the first `getCompanionClient` call, so that the login goes to the test
  // server.
  env.apiBaseUrl = server.url;
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules: [] } } });
  account = server.control.createAccount();
  server.control.publishSettings({ contact: { shapeEnabled: true } }, account.userId);
  server.control.setThinkingPace(1);
  beingId = server.control.addBeing(account.userId).id;
  const { accessToken } = await getCompanionClient().login({ identifier: account.email, password: account.password });
  client = getCompanionClient({ accessToken });
});
afterAll(() => server.close());

function planTrouble() {
  const calls = ["SendLoomMessage", "ResolveLoomChange", "UndoLoomChange", "AssessBeingPersonality", "GetHippocampus"];
  server.control.fault({
    at: oneOf(calls),
    does: oneOf(["delay", "drop", "repeat", "refuse", "lose_answer"]),
    times: 1 + below(2),
    ms: below(30),
    reason: oneOf([undefined, "hippocampus.versionChanged"]),
  });
}

test(`nothing changes or costs without the user's word, whatever gets lost (OSTREL_LOOM_SEED=${seed})`, async () => {
  const hurried = {
    ...systemClock,
    // Timers run a hundred times faster, so a pause of 6000 ms takes 60 ms. The rest of the clock
    // stays real.
    setTimeout: (job: () => void, ms: number) => systemClock.setTimeout(job, ms / 100),
  };
  const { hippocampus, composer } = openHippocampus(beingId, client, hurried);
  const view = hippocampus.store.getState;
  const leave = hippocampus.follow();
  while (!view().data) await wait(5);
  const questionnaireId = view().data!.questionnaires[0]!.id;
  hippocampus.openQuestionnaire(questionnaireId);

  // Holds a text once, however often it is sent again. A retry that created a second turn would
  // therefore break the comparison with `turns`.
  const wishes: string[] = [];
  const decided: Record<LoomDecision, Set<string>> = { confirm: new Set(), cancel: new Set(), undo: new Set() };
  let paidTests = 0;

  /** A failed text stays in the composer, and the user sends it again. */
  async function wish(text: string) {
    wishes.push(text);
    for (composer.line = text; composer.line; await wait(below(40))) {
      if (await hippocampus.send(composer.line)) composer.line = "";
    }
  }

  async function decide() {
    // Only turns that still allow a decision are candidates. With none of them the round passes
    // without a call.
    const turn = oneOf(view().data!.turns.filter(({ status, canUndo }) => status === "pending" || canUndo));
    if (!turn) return;
    const decision = turn.canUndo ? "undo" : oneOf(["confirm", "confirm", "cancel"] as const);
    // Noted before the call, because a decision whose answer gets lost may still have been carried
    // out.
    decided[decision].add(turn.id);
    await hippocampus.decide(decision, turn.id);
  }

  async function takeTest() {
    // Counted once before the loop: however many attempts it takes to get rid of the failure
    // message, the user may pay for one test.
    paidTests++;
    do await hippocampus.assess(true);
    while ((await wait(below(40)), view().message));
  }

  for (let round = 0; round < ROUNDS; round++) {
    if (random() < 0.5) planTrouble();
    // One draw picks the action: 0.2 sends a wish, 0.5 decides, 0.85 takes a paid test, 0.92 calls
    // `assess(false)`, which must cost nothing, and 0.97 adds a memory.
    const dice = random();
    if (dice < 0.35) await wish(`Wish ${round}`);
    else if (dice < 0.8) await decide();
    else if (dice < 0.9) await takeTest();
    else if (dice < 0.95) await hippocampus.assess(false);
    // Another device adds a memory.
    else server.control.remember(account.userId, beingId, `Memory ${round}`);
  }

  // Faults have to go before the reload, since `GetHippocampus` is among the calls that they hit.
  server.control.clearFaults();
  await wait(100);
  await hippocampus.reload();
  leave();
  const { turns, assessmentHistory } = view().data!;
  expect(turns.map(({ userText }) => userText)).toEqual(wishes);
  const done = (is: (turn: (typeof turns)[number]) => boolean) => turns.filter(is).map(({ id }) => id);
  // Checks one direction: whatever was applied must have been confirmed. A confirmed turn may
  // remain unapplied, because the call can get lost or be refused.
  expect([...decided.confirm]).toEqual(expect.arrayContaining(done(({ status }) => status === "applied")));
  expect([...decided.cancel]).toEqual(expect.arrayContaining(done(({ status }) => status === "cancelled")));
  expect([...decided.undo]).toEqual(expect.arrayContaining(done(({ undone }) => undone)));

  const persona = server.control.records(account.userId, "beings").find(({ id }) => id === beingId)?.custom_instruction;
  const inForce = turns.filter(({ status, undone }) => status === "applied" && !undone);
  // The being's instruction must consist of exactly the applied wishes that weren't undone, one
  // per line. Both sides are sorted, so their order doesn't matter.
  expect(persona?.split("\n").filter(Boolean).sort() ?? []).toEqual(inForce.map(({ userText }) => userText).sort());

  expect(assessmentHistory).toHaveLength(paidTests);
  const { availableBalance } = await client.getResonanceBalance({});
  // With 35 wishes and 10 paid tests, 1000 - 105 - 60 leaves 835. A retry that was charged twice
  // would make the balance smaller.
  expect(availableBalance).toBe(BigInt(1000 - 3 * wishes.length - 6 * paidTests));
  expect(view()).toMatchObject({ activeAction: "", pendingSend: undefined });
}, 120_000);
