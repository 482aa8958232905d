import { createFakeClock } from "@/platform/clock.testing";
import { env } from "@/platform/env";
import type { UpdateOffer, Updates } from "@/platform/updates";
import { getDownloadPlan } from "./downloadPlan";
import { UpdateGate } from "./updateGate";
import { formatDownloadSize, formatSize } from "./updateSizes";

const manifest = (id: string, otaVersion: number) => ({ id, ostrel: { otaVersion } });
const offer = (id: string, version = 5): UpdateOffer => ({ kind: "new", manifest: manifest(id, version) });

function setUp({ isEnabled = true, selection = { debug: false, version: undefined, channelChanged: false } } = {}) {
  const clock = createFakeClock();
  const answers: { check: () => Promise<UpdateOffer | undefined>; fetch: () => Promise<UpdateOffer | undefined> } = {
    check: async () => undefined,
    fetch: async () => undefined,
  };
  const reload = jest.fn(async () => undefined);
  const exitApp = jest.fn();
  const planDownload = jest.fn(async (given: unknown) => ({
    identity: (given as { id: string }).id,
    bytes: 4_000_001,
  }));
  const service = {
    isEnabled,
    manifest: manifest("running", 4),
    progress: () => ({ pending: undefined, isDownloading: false, progress: 0 }),
    check: () => answers.check(),
    fetch: () => answers.fetch(),
    reload,
  } as unknown as Updates;
  const gate = new UpdateGate({
    service,
    clock,
    buildConfig: manifest("embedded", 3),
    screen: () => ({ backgroundColor: "white", spinnerColor: "red" }),
    planDownload,
    withSelection: (work) => work(selection),
    exitApp,
  });
  return { gate, clock, answers, reload, exitApp, planDownload };
}

beforeAll(() => void jest.spyOn(console, "warn").mockImplementation());

test("without updates the user is in at once; with none, an older one or a slow check soon", async () => {
  expect(setUp({ isEnabled: false }).gate.record).toMatchObject({ hasEntered: true, blocking: false });

  for (const found of [undefined, offer("same", 4)]) {
    const { gate, clock, answers } = setUp();
    answers.check = async () => found;
    gate.start(true);
    expect(gate.record.blocking).toBe(true);
    await clock.advance(1);
    expect(gate.record).toMatchObject({ hasEntered: true, blocking: false, updateVisible: false, busy: false });
  }

  const { gate, clock, answers } = setUp();
  let found = (_: UpdateOffer) => {};
  answers.check = () => new Promise((resolve) => (found = resolve));
  gate.start(true);
  await clock.advance(10_000);
  expect(gate.record.hasEntered).toBe(true);
  found(offer("late"));
  await clock.advance(1);
  expect(gate.record).toMatchObject({ blocking: true, updateStage: "awaitingConsent" });
});

test("an update is sized, agreed to, loaded and started; agreeing once is enough for the same one only", async () => {
  const { gate, clock, answers, reload, exitApp, planDownload } = setUp();
  answers.check = async () => offer("a");
  answers.fetch = async () => offer("a");
  gate.start(true);
  await clock.advance(1);
  expect(gate.record).toMatchObject({ updateStage: "awaitingConsent", downloadBytes: 4_000_001, blocking: true });
  gate.deferDownload();
  expect(exitApp).toHaveBeenCalledTimes(1);

  answers.check = async () => offer("b");
  gate.confirmDownload();
  await clock.advance(1);
  expect(gate.record.updateStage).toBe("awaitingConsent");
  expect(planDownload).toHaveBeenCalledTimes(2);
  gate.confirmDownload();
  await clock.advance(1);
  expect(gate.record).toMatchObject({ updateStage: "downloading", error: "download" });
  expect(reload).not.toHaveBeenCalled();

  answers.fetch = async () => offer("b");
  await clock.advance(15_000);
  expect(gate.record.updateStage).toBe("awaitingConsent");
  gate.confirmDownload();
  await clock.advance(1);
  expect(reload).toHaveBeenCalledTimes(1);
  expect(gate.record).toMatchObject({ updateStage: "applying", error: undefined });
  await clock.advance(8_000);
  expect(gate.record.error).toBe("reloadStalled");
});

test("an update that is taken back goes without a question, though not while a version is chosen", async () => {
  for (const [version, reloads] of [
    [undefined, 1],
    [2, 0],
  ] as const) {
    const selection = { debug: true, version: version as undefined, channelChanged: false };
    const { gate, clock, answers, reload, planDownload } = setUp({ selection });
    answers.check = answers.fetch = async () => ({ kind: "rollback" });
    gate.start(true);
    await clock.advance(1);
    expect(reload).toHaveBeenCalledTimes(reloads);
    expect(gate.record).toMatchObject({ blocking: reloads === 1, updateVisible: reloads === 1, error: undefined });
    expect(planDownload).not.toHaveBeenCalled();
  }
});

test("failures are tried again ever more rarely, and end once the user is in", async () => {
  const { gate, clock, answers } = setUp();
  const checks: number[] = [];
  answers.check = async () => {
    checks.push(clock.now());
    throw new Error("offline");
  };
  gate.start(true);
  await clock.advance(1_000_000);
  expect(checks).toEqual([0, 15_000, 45_000, 105_000]);
  expect(gate.record.hasEntered).toBe(true);

  gate.setAppActive(false);
  gate.setAppActive(true);
  await clock.advance(1);
  expect(checks).toHaveLength(5);
});

test("the debug channel takes the chosen version, older ones too", async () => {
  const selection = { debug: true, version: 2 as number | undefined, channelChanged: false };
  const { gate, clock, answers } = setUp({ selection: selection as never });
  answers.check = async () => offer("newest", 9);
  gate.start(true);
  await clock.advance(1);
  expect(gate.record.hasEntered).toBe(true);
  answers.check = async () => offer("chosen", 2);
  gate.applyUpdate();
  await clock.advance(1);
  expect(gate.record.updateStage).toBe("awaitingConsent");
});

describe("download plan", () => {
  const digest = (letter: string) => letter.repeat(43);
  const asset = (letter: string, host = env.updateAssetHosts[0]) => ({
    hash: digest(letter),
    url: `https://${host}/${digest(letter)}?project=0a-1`,
  });
  const answer = (length: string, status = 200, url?: string) =>
    jest.spyOn(globalThis, "fetch").mockImplementation(async (address) => {
      const response = new Response(null, { status, headers: { "Content-Length": length } });
      return Object.defineProperty(response, "url", { value: url ?? address });
    });

  test("each file counts once", async () => {
    answer("1000");
    const plan = await getDownloadPlan({ id: "a", launchAsset: asset("a"), assets: [asset("b"), asset("a")] });
    expect(plan).toEqual({ identity: "a", bytes: 2000 });
  });

  test.each([
    ["another host", { launchAsset: asset("a", "evil.test") }, "10", 200, "Invalid OTA resource"],
    ["a short digest", { launchAsset: { ...asset("a"), hash: "a".repeat(42) } }, "10", 200, "Invalid OTA resource"],
    ["no list", { assets: undefined }, "10", 200, "Invalid OTA manifest"],
    ["a part", {}, "10", 206, "OTA resource size unavailable"],
    ["nothing", {}, "0", 200, "OTA resource size unavailable"],
    ["a leading zero", {}, "010", 200, "OTA resource size unavailable"],
    ["too much", {}, "268435457", 200, "OTA resource size unavailable"],
  ])("%s is no size", async (_, change, length, status, failure) => {
    answer(length, status);
    await expect(getDownloadPlan({ id: "a", launchAsset: asset("a"), assets: [], ...change })).rejects.toThrow(failure);
  });

  test("what a redirect led to is no size", async () => {
    answer("1000", 200, "https://elsewhere.test/file");
    const plan = getDownloadPlan({ id: "a", launchAsset: asset("a"), assets: [] });
    await expect(plan).rejects.toThrow("OTA resource size unavailable");
  });
});

test("sizes are rounded so that nobody loads more than they agreed to", () => {
  expect([4_000_001, 4_000_000].map(formatDownloadSize)).toEqual(["4.01", "4.00"]);
  expect([1_048_575, 1_048_576].map(formatSize)).toEqual(["1024.0 KiB", "1.00 MiB"]);
});
