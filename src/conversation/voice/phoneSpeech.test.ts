/*
 * Runs speech playback against a test server, with a fake clock for the start deadline and with
 * the tests sending the events that an audio player would send. The account, two assistant
 * messages and one stored recording are shared, while setUp makes a new playback each time. Its
 * shown() condenses the state into a text such as "1001 playing 1/3", which the tests compare.
 */
import { getCompanionClient } from "@/core/rpc/client";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { appState } from "@/platform/appState.node";
import { createFakeClock } from "@/platform/clock.testing";
import { toBase64 } from "@/platform/crypto";
import { env } from "@/platform/env";
import { setSession } from "@/session/state";
import { startServer, type TestServer } from "../../../server";
import { orderPhoneMessages, phoneMessageKey } from "../phone/phoneMessageOrder";
import { createPhoneSpeech, type PhoneSpeechOptions } from "./phoneSpeech";

let server: TestServer;
let accessToken = "";
let userId = "";
/**
 * The tests expect this to be read in three parts, so shown() ends in "/3" once the first one has
 * loaded.
 */
const TEXT = "First this. Then that. And tea!";

beforeAll(async () => {
  server = await startServer();
  env.apiBaseUrl = server.url;
  const account = server.control.createAccount();
  userId = account.userId;
  ({ accessToken } = await getCompanionClient().login({ identifier: account.email, password: account.password }));
  setSession({ authPhase: "authenticated", accessToken });
  const being = server.control.addBeing(userId);
  const said = { being_id: being.id, kind: "text_message", version: 1 as const, payload_json: "{}", created_at: 1 };
  server.control.write(userId, {
    phone_mode_messages: ["1001", "1002"].map((id) => ({ ...said, id, role: "assistant" as const, text: TEXT })),
  });
  await storeLocalAttachmentDraft({
    clientAttachmentId: clip.client_attachment_id,
    fileName: clip.file_name,
    mimeType: clip.mime_type,
    size: 3,
    content: toBase64(new Uint8Array([1, 2, 3])),
    uri: "",
    durationMs: 900,
  });
});
afterAll(() => server.close());
beforeEach(() => {
  server.control.clearFaults();
  // A test may leave the app in the background, and a press there starts nothing.
  appState.set(true);
});

/**
 * beforeAll can use this although it is declared later, because hooks run after the whole module
 * has been evaluated.
 */
const clip: ChatAttachment = {
  id: "5",
  client_attachment_id: "clip",
  file_name: "voice.m4a",
  mime_type: "audio/mp4",
  size: 3,
  content_sha256: "",
  duration_ms: 900,
};

function setUp(changes: Partial<PhoneSpeechOptions> = {}) {
  const clock = createFakeClock();
  const texts: string[] = [];
  const options = { accessToken, beingId: "7", active: true, onError: (text: string) => texts.push(text), ...changes };
  const speech = createPhoneSpeech(options, clock);
  speech.open();
  const shown = () => {
    const { state } = speech.store.getState();
    return state ? `${state.messageId} ${state.status} ${state.part + 1}/${state.count}` : "silent";
  };
  const loaded = async () => {
    // Waits in real time, since the server and the files don't follow the fake clock. The start
    // deadline can't pass meanwhile.
    while (!speech.store.getState().state?.uri) await new Promise((resolve) => setTimeout(resolve, 2));
  };
  /** Waits until the sound has loaded, then sends an event as the player would. */
  const reports = async (event: string) => {
    await loaded();
    // Read at the moment of sending, so that the event fits the current sound. With an older
    // generation or part, onEvent would ignore it.
    const { generation, part } = speech.store.getState().state!;
    speech.onEvent(event, generation, part);
  };
  const until = async (expected: string) => {
    while (shown() !== expected) await new Promise((resolve) => setTimeout(resolve, 2));
  };
  return { ...speech, options, clock, texts, shown, loaded, reports, until };
}

const requestedParts = () =>
  server.control
    .received("SynthesizePhoneMessage", userId)
    .map(({ content }) => Number(Object(content).partIndex ?? 0));

test("a text is read in parts, each fetched once while the one before it sounds", async () => {
  // The server's list also holds requests of other tests, so slice(before) leaves those made from
  // here on.
  const before = requestedParts().length;
  const { toggle, reports, shown, until } = setUp();
  toggle("1001");
  expect(shown()).toBe("1001 loading 1/0");
  // "playing" requests the next part in advance and "ended" loads it from that same request. The
  // count falls back to 0 in between, hence the wait for "/3". After part 3 there is no next one
  // and playback stops.
  for (const part of [1, 2, 3]) {
    await until(`1001 loading ${part}/3`);
    await reports("playing");
    expect(shown()).toBe(`1001 playing ${part}/3`);
    await reports("ended");
  }
  expect(shown()).toBe("silent");
  expect(requestedParts().slice(before)).toEqual([0, 1, 2]);
});

test("a press pauses and resumes, gives up what still loads, and another message takes over", async () => {
  const { toggle, toggleAudio, loaded, reports, shown } = setUp();
  toggleAudio("9", clip);
  await reports("playing");
  toggleAudio("9", clip);
  // A late "playing" from the player must not undo the pause.
  await reports("playing");
  expect(shown()).toBe("9 paused 1/1");
  toggleAudio("9", clip);
  // Resuming keeps the sound but shows "loading" until the player reports again, which also
  // restarts the deadline.
  expect(shown()).toBe("9 loading 1/1");
  await reports("playing");
  toggle("1001");
  expect(shown()).toBe("1001 loading 1/0");
  // No sound has arrived yet, so the second press on the same message cancels instead of pausing.
  toggle("1001");
  expect(shown()).toBe("silent");
  // The recording is still being read when "1002" takes over. Its result belongs to an older
  // generation and is dropped.
  toggleAudio("9", clip);
  toggle("1002");
  await loaded();
  expect(shown()).toBe("1002 loading 1/3");
});

test("what can't play says so once and falls silent", async () => {
  const { toggle, toggleAudio, loaded, reports, shown, until, texts, clock } = setUp();
  toggleAudio("9", { ...clip, mime_type: "audio/ogg" });
  await until("silent");
  toggleAudio("9", clip);
  await loaded();
  // The deadline of 15,000 ms runs from the moment the sound is there, so one millisecond remains.
  await clock.advance(14_999);
  expect(shown()).toBe("9 loading 1/1");
  await clock.advance(1);
  expect(shown()).toBe("silent");
  toggleAudio("9", clip);
  await reports("error");
  toggle("unknown");
  await until("silent");
  // One text for each failure: the unsupported type, the missed deadline, the player's error and
  // the unknown message.
  expect(texts).toEqual(Array(4).fill("This can't be played right now. Please try again."));
});

test("a recording on the device plays without a server, and to its end", async () => {
  const { toggleAudio, reports, shown, clock } = setUp({ accessToken: "" });
  toggleAudio("9", clip);
  await reports("playing");
  // "playing" has cleared the deadline, so a minute without further events changes nothing.
  await clock.advance(60_000);
  expect(shown()).toBe("9 playing 1/1");
});

test("it falls silent when the user leaves, and when its message changes or is withdrawn", async () => {
  const message = { id: "1001", text: TEXT, version: 1, withdrawn: false };
  const { toggle, update, reports, shown, texts, options } = setUp({ messages: [message] });
  const leaving: (() => void)[] = [
    () => appState.set(false),
    () => update({ ...options, active: false }),
    () => update({ ...options, beingId: "8" }),
    () => update({ ...options, messages: [{ ...message, text: "Edited" }] }),
    () => update({ ...options, messages: [{ ...message, withdrawn: true }] }),
    () => update({ ...options, messages: [] }),
  ];
  for (const leave of leaving) {
    appState.set(true);
    update(options);
    toggle("1001");
    await reports("playing");
    // A new token and a copy of the message don't stop playback, because text and version are
    // compared, not object identity.
    update({ ...options, accessToken: "renewed", messages: [{ ...message }] });
    expect(shown()).toBe("1001 playing 1/3");
    leave();
    expect(shown()).toBe("silent");
  }
  toggle("1001");
  leaving[0]!();
  // The app is still in the background, so this press starts nothing. The request aborted before
  // it reports no error either.
  toggle("1001");
  expect([shown(), texts]).toEqual(["silent", []]);
});

test("phone messages stand by time, those with a place in the context in the order of their places", () => {
  const at = (id: string, created_at: number, context_position = "") => ({ id, created_at, context_position });
  const messages = [at("d", 4, "3.25"), at("a", 1, "10"), at("b", 2), at("c", 3, "9.5"), at("e", 5, "3.5")];
  // By time the order is a, b, c, d, e. "b" has no place and stays second, while the others fill
  // the remaining slots by number: 3.25, 3.5, 9.5, 10. Compared as text, "10" would come first.
  expect(orderPhoneMessages(messages).map(({ id }) => id)).toEqual(["d", "b", "e", "c", "a"]);

  const sent = { id: "9", client_message_id: "c1", role: "user", kind: "text_message" } as PhoneModeMessage;
  expect(phoneMessageKey(sent)).toBe("user:c1");
  for (const other of [{ kind: "voice_message" }, { role: "assistant" }, { client_message_id: "" }] as const) {
    expect(phoneMessageKey({ ...sent, ...other })).toBe("9");
  }
});
