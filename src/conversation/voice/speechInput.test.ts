/*
 * Drives the speech input with a fake microphone, server, clock and file system, each of which can
 * be held back or made to fail. A recording passes from the microphone to a file and then to
 * onAudio, and the tests check the phase, the stored files and the texts shown to the user. A
 * table covers every event in every phase, single tests cover special cases, and a seeded random
 * run mixes the steps. Files and app state are shared by all inputs, so they are reset before each
 * test.
 */
import { startNewSession } from "@/core/sessionGuard";
import type { PendingVoice } from "@/data/realtime/pendingVoice";
import { appState } from "@/platform/appState.node";
import type { AudioRecorder, Recording } from "@/platform/audio";
import { createFakeClock } from "@/platform/clock.testing";
import { createSpeechInput, type SpeechInputOptions, type SpeechPhase } from "./speechInput";

/** Files in memory, so that all steps have finished whenever the fake clock has settled. */
const mockFiles = new Map<string, string>();
/**
 * Names of file operations that currently fail. They are looked up at each call, so a test can
 * fill the disk and free it again midway.
 */
const mockFailures = new Set<string>();
// Jest moves this call above the imports and lets its factory use outside variables whose names
// start with "mock". They are touched only inside the functions, which run after both have been
// initialized.
jest.mock("@/platform/files", () => {
  const obeying =
    <Args extends string[], Result>(name: string, run: (...args: Args) => Result) =>
    async (...args: Args) => {
      if (mockFailures.has(name)) throw new Error("disk failure");
      return run(...args);
    };
  const files = {
    documents: "/",
    info: obeying("info", (uri) => (mockFiles.has(uri) ? { size: mockFiles.get(uri)!.length } : undefined)),
    readText: obeying("readText", (uri) => mockFiles.get(uri)!),
    writeText: obeying("writeText", (uri, text) => void mockFiles.set(uri, text)),
    delete: obeying("delete", (uri) => void mockFiles.delete(uri)),
    move: obeying("move", (from, to) => {
      mockFiles.set(to, mockFiles.get(from)!);
      mockFiles.delete(from);
    }),
  };
  return { files };
});

type Gate<Answer> = { open: (answer: Answer) => void; fail: (failure: unknown) => void };

/**
 * A promise that is settled from outside. The executor runs at once, so open and fail are already
 * in place when the function returns. Settling it a second time has no effect.
 */
function gate<Answer>(): Gate<Answer> & { answer: Promise<Answer> } {
  const gated = {} as Gate<Answer>;
  const answer = new Promise<Answer>((open, fail) => Object.assign(gated, { open, fail }));
  return Object.assign(gated, { answer });
}

const SOUND: Recording = { audio: new Uint8Array([1, 2, 3]), mimeType: "audio/mp4" };

const closing: (() => void)[] = [];

/** A device with one voice input. Its microphone and server only answer when the test says so. */
function setUp(clock = createFakeClock()) {
  const texts: string[] = [];
  const deliveries: (Gate<boolean> & { voice: PendingVoice; signal: AbortSignal })[] = [];
  // start and stop put a new gate here, so a test always answers the latest call. The first two
  // gates have nobody waiting, which makes an early open harmless.
  const microphone = { on: false, starting: gate<void>(), stopping: gate<Recording>(), isBusy: false };
  const recorder: AudioRecorder = {
    async start(signal) {
      microphone.starting = gate();
      microphone.isBusy = true;
      await Promise.race([
        microphone.starting.answer,
        new Promise((resolve) => signal.addEventListener("abort", resolve)),
      ]).finally(() => (microphone.isBusy = false));
      // An abort also ends the wait above, and then the microphone must stay off.
      microphone.on = !signal.aborted;
    },
    // Leaves `on` as it is; discard alone turns the microphone off. A test that expects `on` to be
    // false after a recording thus also checks that the recorder was discarded.
    async stop() {
      microphone.stopping = gate();
      microphone.isBusy = true;
      return microphone.stopping.answer.finally(() => (microphone.isBusy = false));
    },
    async discard() {
      // Makes a wrong order visible: the input has to wait for a pending start or stop before it
      // discards.
      if (microphone.isBusy) throw new Error("discarded while it starts or stops");
      microphone.on = false;
    },
  };
  const options: SpeechInputOptions & { isAccepted: (voice: PendingVoice) => Promise<boolean> } = {
    mode: "chat",
    beingId: "7",
    draftKey: "chat:1:9",
    active: true,
    disabled: false,
    onStart: () => undefined,
    isAccepted: async () => false,
    onAudio: (voice, signal) => {
      // The delivery stays open until the test answers it with true, false or a failure.
      const answer = gate<boolean>();
      deliveries.push({ ...answer, voice, signal });
      return answer.answer;
    },
    onError: (text) => texts.push(text),
  };
  const input = createSpeechInput(recorder, options, clock);
  let close = input.open();
  // Calls whatever `close` holds at that time, because change() replaces it.
  closing.push(() => close());
  const settle = () => clock.advance(0);
  return {
    ...input,
    clock,
    options,
    texts,
    deliveries,
    microphone,
    settle,
    phase: () => input.store.getState().phase,
    close: () => close(),
    // Closes, updates and opens again, in this order, so the input looks for a kept recording
    // under the new options. Object.assign changes the shared object, so earlier changes stay in
    // force.
    change(next: Partial<SpeechInputOptions>) {
      close();
      input.update(Object.assign(options, next) as SpeechInputOptions);
      close = input.open();
    },
    async record(milliseconds = 3000) {
      await settle();
      // Not awaited: start may wait for the gate that is opened two lines below, and the test
      // would hang.
      void input.start();
      await settle();
      microphone.starting.open();
      await clock.advance(milliseconds);
    },
    async finishRecording() {
      void input.finish();
      await settle();
      microphone.stopping.open(SOUND);
      await settle();
    },
  };
}

type Phone = ReturnType<typeof setUp>;
const keptFiles = () => [...mockFiles.keys()].filter((name) => name.endsWith(".json"));

beforeEach(() => {
  // Inputs left open would still react to the app state. They are closed before the files are
  // cleared, and splice(0) empties the list as it hands them over.
  for (const close of closing.splice(0)) close();
  mockFiles.clear();
  mockFailures.clear();
  appState.set(true);
});

test("a finished recording is on the device before it leaves, and goes once the server has it", async () => {
  const phone = setUp();
  await phone.record(2800);
  // The display counts whole seconds, so 2800 ms shows 2, while the delivery below keeps the exact
  // duration.
  expect(phone.store.getState()).toEqual({ phase: "recording", seconds: 2 });
  await phone.finishRecording();
  expect(keptFiles()).toHaveLength(1);
  // The scope is made of mode, draftKey and beingId: "chat", "chat:1:9" and "7".
  expect(phone.deliveries[0]!.voice).toMatchObject({ scope: "chat:chat:1:9:7", durationMs: 2800, audio: SOUND.audio });
  phone.deliveries[0]!.open(true);
  await phone.settle();
  expect([phone.phase(), keptFiles(), phone.texts, phone.microphone.on]).toEqual(["idle", [], [], false]);
});

test("a recording ends by itself after a minute; one shorter than half a second is none", async () => {
  const phone = setUp();
  await phone.record(61_000);
  expect(phone.phase()).toBe("uploading");
  phone.microphone.stopping.open(SOUND);
  await phone.settle();
  // The clock went on to 61 seconds, but the recording ended at the limit and has its length.
  expect(phone.deliveries[0]!.voice.durationMs).toBe(60_000);
  phone.deliveries[0]!.open(true);
  await phone.record(400);
  await phone.finishRecording();
  expect([phone.phase(), phone.texts, keptFiles()]).toEqual(["idle", ["That was too short"], []]);
});

// For each phase, how to bring an input there. The table below has the result of every event: the next phase, and the
// number of stored recordings.
const reach: Record<SpeechPhase, (phone: Phone) => Promise<void>> = {
  idle: (phone) => phone.settle(),
  async preparing(phone) {
    await phone.settle();
    void phone.start();
    await phone.settle();
  },
  recording: (phone) => phone.record(),
  async uploading(phone) {
    await phone.record();
    await phone.finishRecording();
  },
  async upload_failed(phone) {
    await reach.uploading(phone);
    // An answer of false is no failure: the recording is kept and no text appears.
    phone.deliveries[0]!.open(false);
    await phone.settle();
  },
  async canceling(phone) {
    await phone.record();
    // The recorder is still stopping after the user has left the app and returned.
    void phone.finish();
    await phone.settle();
    appState.set(false);
    appState.set(true);
    await phone.settle();
  },
};
/**
 * The order of the keys matters, because each row of outcomes lists its results by position.
 */
const events: Record<string, (phone: Phone) => void> = {
  start: (phone) => void phone.start(),
  finish: (phone) => void phone.finish(),
  cancel: (phone) => void phone.cancel(),
  retry: (phone) => void phone.retry(),
  leave: () => appState.set(false),
  return: () => {
    appState.set(false);
    appState.set(true);
  },
  "other chat": (phone) => phone.change({ draftKey: "chat:1:10" }),
};
/**
 * For example, in the row of uploading the fifth result belongs to "leave": "idle 1", as the file
 * stays while the app is away. The sixth belongs to "return": "upload_failed 1", as the file is
 * found and offered again.
 */
const outcomes: Record<SpeechPhase, string[]> = {
  idle: ["preparing 0", "idle 0", "idle 0", "idle 0", "idle 0", "idle 0", "idle 0"],
  preparing: ["preparing 0", "idle 0", "idle 0", "preparing 0", "preparing 0", "preparing 0", "idle 0"],
  recording: ["recording 0", "uploading 1", "idle 0", "recording 0", "idle 0", "idle 0", "idle 0"],
  uploading: ["uploading 1", "uploading 1", "idle 0", "uploading 1", "idle 1", "upload_failed 1", "idle 1"],
  upload_failed: ["upload_failed 1", "upload_failed 1", "idle 0", "uploading 1", "idle 1", "upload_failed 1", "idle 1"],
  canceling: ["upload_failed 1", "upload_failed 1", "idle 0", "upload_failed 1", "idle 1", "upload_failed 1", "idle 1"],
};
/**
 * Six phases with seven events each give 42 tests.
 */
const cases = Object.entries(outcomes).flatMap(([phase, row]) =>
  row.map((outcome, place) => [phase as SpeechPhase, Object.keys(events)[place]!, outcome] as const),
);
test.each(cases)("%s, then %s: %s", async (phase, event, outcome) => {
  const phone = setUp();
  await reach[phase](phone);
  expect(phone.phase()).toBe(phase);
  events[event]!(phone);
  await phone.settle();
  // Lets a recorder that is still stopping finish after the event. Where none is stopping, this
  // does nothing.
  phone.microphone.stopping.open(SOUND);
  await phone.settle();
  expect(`${phone.phase()} ${keptFiles().length}`).toBe(outcome);
  expect(phone.texts).toEqual([]);
});

test.each([
  ["the microphone is refused", "microphone_permission_denied", "Allow microphone access in the system settings."],
  ["the recorder fails", "busy", "Recording didn't start. Please try again."],
])("%s", async (_name, failure, text) => {
  const phone = setUp();
  await reach.preparing(phone);
  phone.microphone.starting.fail(new Error(failure));
  await phone.settle();
  expect([phone.phase(), phone.texts]).toEqual(["idle", [text]]);
});

test("the question for the microphone doesn't end the recording; whoever leaves during it isn't recorded", async () => {
  const phone = setUp();
  await reach.preparing(phone);
  // The system's question can put the app in the background for a moment. Since the app is back
  // before the microphone answers, the recording starts. In the second half it isn't back, and the
  // answer must not turn the microphone on.
  appState.set(false);
  appState.set(true);
  phone.microphone.starting.open();
  await phone.settle();
  expect(phone.phase()).toBe("recording");
  void phone.cancel();

  await reach.preparing(phone);
  appState.set(false);
  phone.microphone.starting.open();
  await phone.settle();
  expect([phone.phase(), phone.microphone.on]).toEqual(["idle", false]);
});

// The third column is the phase and the number of files left. Refused content is deleted, and the
// other failures keep the recording for another try.
test.each<[string, unknown, string, string]>([
  ["refused content", { code: "APP-CONTENT-001", categories: ["abuse"] }, "idle 0", "it touches on abuse"],
  ["missing content rules", { code: "APP-CONTENT-002" }, "upload_failed 1", "content rules haven't loaded"],
  ["no receipt", new Error("voice_confirmation_timeout"), "upload_failed 1", "That wasn't sent."],
  ["a refused one that can't be deleted", { code: "phone.voiceStorageFailed" }, "upload_failed 1", "couldn't be saved"],
])("%s", async (_name, failure, outcome, text) => {
  const phone = setUp();
  await reach.uploading(phone);
  phone.deliveries[0]!.fail(failure);
  await phone.settle();
  expect(`${phone.phase()} ${keptFiles().length}`).toBe(outcome);
  expect(phone.texts).toEqual([expect.stringContaining(text)]);
});

test("a full disk keeps the recording in memory until it can be written and sent", async () => {
  const phone = setUp();
  await phone.record();
  mockFailures.add("writeText");
  await phone.finishRecording();
  // Nothing is sent before it is on the device, so the failed write leaves no delivery.
  expect([phone.phase(), phone.deliveries]).toEqual(["upload_failed", []]);
  expect(phone.texts).toEqual([expect.stringContaining("couldn't be saved")]);
  events.return!(phone);
  await phone.settle();
  // The user leaves for the system's settings to free some storage, and returns.
  phone.change({ active: false });
  await phone.settle();
  phone.change({ active: true });
  await phone.settle();
  mockFailures.clear();
  void phone.retry();
  await phone.settle();
  // The retry writes the recording first and then sends it, although no file existed until now.
  expect([keptFiles().length, phone.deliveries.length]).toEqual([1, 1]);
});

test("after a restart a kept recording is offered again, unless its message has arrived", async () => {
  const before = setUp();
  await reach.uploading(before);
  // The second input shares nothing with the first but the files, as after a restart.
  before.close();
  const after = setUp();
  await after.settle();
  expect(after.store.getState()).toEqual({ phase: "upload_failed", seconds: 3 });
  // Opening again asks isAccepted about the kept recording, and the answer true deletes it.
  after.change({ isAccepted: async () => true });
  await after.settle();
  expect([after.phase(), keptFiles()]).toEqual(["idle", []]);
});

test("a press that comes while an earlier recording is looked for starts as soon as it can, unless it has ended", async () => {
  const [pressed, released] = [setUp(), setUp()];
  // Neither input has settled, so both presses come while the files are still being searched. The
  // one released in that time must not start recording afterwards.
  for (const phone of [pressed, released]) void phone.start();
  void released.finish();
  await pressed.settle();
  await released.settle();
  expect([pressed.phase(), released.phase()]).toEqual(["preparing", "idle"]);
});

test("a recording that the server refused while the user was away isn't offered again", async () => {
  const phone = setUp();
  await reach.uploading(phone);
  appState.set(false);
  // The refusal also deletes the recording, as the connection does when it receives one.
  mockFiles.clear();
  appState.set(true);
  await phone.settle();
  expect(phone.phase()).toBe("idle");
});

test("nothing stays on the device of a recording whose user signed out before it ended", async () => {
  const phone = setUp();
  await phone.record();
  void phone.finish();
  await phone.settle();
  // The session changes while the recorder is still stopping, so the sound arrives for a user who
  // is gone and must not be written.
  startNewSession();
  phone.microphone.stopping.open(SOUND);
  await phone.settle();
  expect([keptFiles(), phone.deliveries, phone.microphone.on]).toEqual([[], [], false]);
});

test("a message that arrives after all settles the recording that seemed unsent", async () => {
  const phone = setUp();
  const arrival = gate<void>();
  phone.change({ whenAccepted: () => arrival.answer });
  await reach.upload_failed(phone);
  // The answer to the delivery was false, but the message turns up later. That has to clear the
  // failed state and the file as well.
  arrival.open();
  await phone.settle();
  expect([phone.phase(), keptFiles()]).toEqual(["idle", []]);
});

test("an unreadable recording is moved aside and said once; one that can't be deleted doesn't come back", async () => {
  // The name is the encoded scope of the input created below, so the input finds this broken JSON
  // when it opens.
  mockFiles.set(`/message-attachments/pending-voice/${encodeURIComponent("chat:chat:1:9:7")}.json`, "{ half");
  const phone = setUp();
  await phone.settle();
  events.return!(phone);
  await phone.settle();
  expect([phone.phase(), phone.texts.length]).toEqual(["idle", 1]);
  await reach.uploading(phone);
  expect(phone.deliveries).toHaveLength(1);
  // The canceled recording stays on the disk, yet the next return must neither offer it nor show
  // another text.
  mockFailures.add("delete");
  void phone.cancel();
  await phone.settle();
  events.return!(phone);
  await phone.settle();
  expect([phone.phase(), phone.texts.length]).toEqual(["idle", 1]);
});

/** The Mulberry32 generator: the same seed gives the same run. */
function randomFrom(seed: number) {
  return (choices: number) => {
    seed = (seed + 0x6d2b79f5) | 0;
    let mixed = Math.imul(seed ^ (seed >>> 15), 1 | seed);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // The shift by zero makes the number unsigned; a negative one would give a negative remainder
    // and no valid choice.
    return ((mixed ^ (mixed >>> 14)) >>> 0) % choices;
  };
}

test("in any order of presses, answers, departures and restarts nothing finished is lost and nothing hangs", async () => {
  for (let seed = 1; seed <= 400; seed++) {
    const random = randomFrom(seed);
    let phone = setUp();
    // True while there is a finished recording that the server doesn't have and the user hasn't deleted.
    let owed = false;
    const steps: (() => void | Promise<void>)[] = [
      () => void phone.start(),
      () => phone.record(),
      () => {
        // The clock moves by two or three seconds at a time here, so a recording that shows 0
        // seconds has no length and leaves nothing to send.
        const isLongEnough = phone.phase() === "recording" && phone.store.getState().seconds > 0;
        owed ||= isLongEnough;
        void phone.finish();
      },
      () => phone.clock.advance(2000),
      () => void phone.retry(),
      () => {
        owed = false;
        void phone.cancel();
      },
      () => appState.set(random(2) === 0),
      () => phone.microphone.starting.open(),
      () => phone.microphone.stopping.open(SOUND),
      () => {
        const accepted = random(2) === 0;
        // Answers the latest delivery and drops the older ones, which then stay unanswered.
        // Without any delivery the step does nothing.
        const [delivery] = phone.deliveries.splice(0).reverse();
        // The server may also accept a recording that the user has already deleted. Then another one is still to be
        // sent.
        const isKept = [...mockFiles.values()].some((text) => delivery && text.includes(delivery.voice.id));
        if (accepted && isKept) owed = false;
        delivery?.open(accepted);
      },
      async () => {
        // Android ends the app right after the recorder has stopped. The finished recording must still be there after
        // the restart.
        await phone.settle();
        phone.microphone.stopping.open(SOUND);
        await phone.settle();
        phone.close();
        await phone.settle();
        appState.set(true);
        // The new input takes over the clock and finds the files of the old one. `owed` stays as
        // it was, because a restart must not lose a recording.
        phone = setUp(phone.clock);
      },
    ];
    const story = [];
    for (let step = 0; step < 40; step++) {
      const choice = random(steps.length);
      story.push(choice);
      await steps[choice]!();
      // Settles after two of three steps on average. Otherwise the next step meets work that is
      // still under way, which is where wrong orders show.
      if (random(3) > 0) await phone.settle();
    }
    await phone.settle();
    phone.microphone.stopping.open(SOUND);
    await phone.settle();
    // Leaving ends a recording that still runs, and the return below offers a kept one again.
    // Every run thus ends in one of two states: "upload_failed" with one file, or "idle" with
    // none.
    appState.set(false);
    phone.microphone.starting.open();
    await phone.settle();
    appState.set(true);
    await phone.settle();
    const end = [phone.phase(), keptFiles().length, phone.microphone.on];
    const context = { seed, story };
    // The seed and the steps are on both sides, so they don't affect the result but appear in the
    // message of a failure and let the run be repeated.
    expect({ ...context, end }).toEqual({ ...context, end: owed ? ["upload_failed", 1, false] : ["idle", 0, false] });
    phone.close();
    // Lets pending writes finish before the files are cleared, so that none reaches the next seed.
    await phone.settle();
    mockFiles.clear();
  }
});
