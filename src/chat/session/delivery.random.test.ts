import { seededRandom } from "@/core/shared/random";
import { startServer, type TestServer } from "../../../server";

const ROUNDS = Number(process.env.OSTREL_DELIVERY_ROUNDS ?? 300);
const seed = Number(process.env.OSTREL_DELIVERY_SEED ?? Date.now() % 1_000_000);
const random = seededRandom(seed);
const below = (limit: number) => Math.floor(random() * limit);
const oneOf = <Value>(values: readonly Value[]) => values[below(values.length)]!;
const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const trace: string[] = [];
let server: TestServer;
let account: { userId: string; email: string; password: string };
let chats: { id: string; being_id: string }[];

/** The app's modules as a start loads them: memory is new, the device's storage is not. */
async function startApp() {
  jest.resetModules();
  const React = jest.requireActual<typeof import("react")>("react");
  const { createRoot } = jest.requireActual<typeof import("test-renderer")>("test-renderer");
  const { env } = jest.requireActual<typeof import("@/platform/env")>("@/platform/env");
  const { systemClock } = jest.requireActual<typeof import("@/platform/clock")>("@/platform/clock");
  const { platformFaults } = jest.requireActual<typeof import("@/platform/faults")>("@/platform/faults");
  const { killAtStatement } = jest.requireActual<typeof import("@/platform/sql.node")>("@/platform/sql.node");
  const { useAppStore } = jest.requireActual<typeof import("@/core/session/store")>("@/core/session/store");
  const { useChatDraftStore } =
    jest.requireActual<typeof import("@/data/drafts/chatDrafts")>("@/data/drafts/chatDrafts");
  const { useCompanionRealtimeStore } = jest.requireActual<typeof import("@/data/realtime/realtimeStore")>(
    "@/data/realtime/realtimeStore",
  );
  const { startRealtimeBridge } = jest.requireActual<typeof import("@/data/realtime/bridge")>("@/data/realtime/bridge");
  const { usePrivateChatController } =
    jest.requireActual<typeof import("./useSessionStreamViewModel")>("./useSessionStreamViewModel");
  Object.assign(env, { apiBaseUrl: server.url, webSocketUrl: server.wsUrl });
  // Waits of seconds pass in milliseconds; their order stays.
  const { setTimeout: later } = systemClock;
  systemClock.setTimeout = (job, ms) => later(job, ms / 50);

  await useAppStore.getState().bootstrapAuth();
  if (useAppStore.getState().authPhase !== "authenticated") {
    await useAppStore.getState().login(account.email, account.password);
  }
  const { accessToken, userId } = useAppStore.getState();
  const stopBridge = startRealtimeBridge(accessToken!, () => ({}));

  const open = new Map<string, ReturnType<typeof usePrivateChatController>>();
  const draftKey = (chatId: string) => `chat:${userId}:${chatId}`;
  function OpenChat({ chat }: { chat: (typeof chats)[0] }) {
    const key = draftKey(chat.id);
    const view = usePrivateChatController({
      accessToken,
      beingId: chat.being_id,
      chatId: chat.id,
      active: true,
      draftKey: key,
    });
    React.useEffect(() => {
      open.set(chat.id, view);
      if (!view.failedDraft) return;
      useChatDraftStore.getState().restoreDraft(key, view.failedDraft);
      view.consumeFailedDraft();
    });
    return null;
  }
  useChatDraftStore.subscribe((st) => trace.push(`   store ${JSON.stringify([st.drafts, st.pending])}`));
  const root = createRoot();
  root.render(
    React.createElement(
      React.Fragment,
      null,
      ...chats.map((chat) => React.createElement(OpenChat, { key: chat.id, chat })),
    ),
  );

  while (open.size < chats.length) await wait(1);

  return {
    isConnected: () => useCompanionRealtimeStore.getState().connectionState === "connected",
    openSends: () => Object.keys(useChatDraftStore.getState().pending).length,
    composerTexts: () => Object.values(useChatDraftStore.getState().drafts),
    /** Until a reply has ended; not for ever, for its end may have been lost. */
    async untilFree(chatId: string) {
      for (let waited = 0; waited < 30 && !open.get(chatId)!.canSend; waited++) await wait(1);
    },
    /** As the composer does it: what is typed stays until its send has begun. */
    async write(chatId: string, newText: string, onWritten: () => void) {
      const { hydrate, setDraft, flush, clearDraft } = useChatDraftStore.getState();
      await hydrate();
      const key = draftKey(chatId);
      const text = useChatDraftStore.getState().drafts[key] || newText;
      if (text === newText) {
        setDraft(key, text);
        await flush();
        onWritten();
      }
      trace.push(`${text} draft set in ${chatId}`);
      const sent = await open.get(chatId)!.sendMessage(text, []);
      trace.push(`${text} sent=${sent} error=${useCompanionRealtimeStore.getState().errorByChatId[chatId]}`);
      if (sent) clearDraft(key);
    },
    kill() {
      trace.push("kill");
      platformFaults.kill();
      killAtStatement(1);
      stopBridge();
      root.unmount();
    },
  };
}

beforeAll(async () => {
  for (const level of ["info", "warn", "error"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startServer();
  account = server.control.createAccount();
  const being = server.control.addBeing(account.userId);
  chats = [1, 2, 3].map((place) => server.control.addChat(account.userId, being.id, [`Chat ${place}`, "Hello"]));
});
afterAll(() => server.close());

function planTrouble() {
  const { fault, closeSockets } = server.control;
  const dice = random();
  if (dice < 0.15) closeSockets(account.userId);
  else if (dice < 0.25) fault({ at: "client.user_message", does: "drop" });
  else if (dice < 0.35) fault({ at: "client.user_message", does: "repeat" });
  else if (dice < 0.45) fault({ at: oneOf(["sync_changes", "assistant_stream", "ui"]), does: "drop" });
  else if (dice < 0.55) fault({ at: oneOf(["sync_changes", "assistant_stream"]), does: "delay", ms: below(20) });
  else if (dice < 0.6) fault({ at: "PullSync", does: oneOf(["refuse", "lose_answer"]) });
}

test(`every message reaches the server exactly once or returns to the composer (seed ${seed})`, async () => {
  const { script, records, clearFaults, closeSockets } = server.control;
  const written = new Set<string>();
  let app = await startApp();
  for (let round = 0; round < ROUNDS; round++) {
    planTrouble();
    const text = `message ${round}`;
    const dice = random();
    script(account.userId, {
      text: "word ".repeat(below(8) + 1),
      pace: below(3),
      ...(dice < 0.1 && { refusal: "APP-CONTENT-001" }),
      ...(dice > 0.9 && { failure: { code: "LLM-MODEL-001", retryable: true } }),
    });
    const chatId = oneOf(chats).id;
    await app.untilFree(chatId);
    const sending = app.write(chatId, text, () => written.add(text));
    if (random() < 0.05) {
      // Killed before, during or after the send.
      await wait(below(5));
      app.kill();
      app = await startApp();
    } else {
      await sending;
      if (random() < 0.5) await wait(below(10));
    }
  }

  clearFaults();
  for (let attempt = 0; attempt < 100 && (app.openSends() > 0 || !app.isConnected()); attempt++) {
    if (attempt % 10 === 0) closeSockets(account.userId);
    await wait(50);
  }
  expect(app.openSends()).toBe(0);

  // Texts that came back to the composer together were sent as one message.
  const stored = records(account.userId, "messages").flatMap((message) => message.text.split("\n\n"));
  const inComposer = app.composerTexts().flatMap((text) => text.split("\n\n"));
  const places = [...written].map((text) => ({
    text,
    onServer: stored.filter((other) => other === text).length,
    inComposer: inComposer.filter((other) => other === text).length,
  }));
  const bad = places.find(({ onServer, inComposer: kept }) => onServer + kept !== 1);
  if (bad) { const at = trace.findIndex((l) => l.includes(bad.text)); process.stderr.write(JSON.stringify(bad) + trace.slice(Math.max(0, at - 3), at + 25).join("\n").replace(/[0-9a-f]{8}-[0-9a-f-]{27}/g, (u) => u.slice(0, 4)) + "\n"); }
  expect(places.filter(({ onServer, inComposer: kept }) => onServer + kept !== 1)).toEqual([]);
  expect(places.filter(({ onServer }) => onServer === 1).length).toBeGreaterThan(ROUNDS / 10);
  app.kill();
}, 60_000);
