/*
 * Checks the platform modules through their public functions: files, key-value storage with
 * injected faults, frames, hashing and the fake clock. The tests share one device's storage and
 * one set of faults, so each file test keeps to its own folder or file, and the faults are cleared
 * after every test.
 */
import { systemClock } from "./clock";
import { createFakeClock } from "./clock.testing";
import { fromBase64, sha256, toBase64 } from "./crypto";
import { platformFaults } from "./faults";
import { files } from "./files";
import { keyValue } from "./keyValue";

// Without this, the delay of 20 ms set below would also slow down later tests.
afterEach(() => platformFaults.reset());

describe("files", () => {
  const folder = files.join(files.documents, "attachments") + "/";

  it("keeps names with special characters apart and inside their folder", async () => {
    const names = ["100% #1?.txt", "100% #2?.txt", "猫 café.txt"];
    for (const name of names) await files.writeText(files.join(folder, name), name);
    expect((await files.list(folder)).sort()).toEqual([...names].sort());
    expect(await files.readText(files.join(folder, "100% #2?.txt"))).toBe("100% #2?.txt");
    // A name must be exactly one path segment: empty names, dots and either kind of slash throw at
    // once, before any file is touched.
    for (const name of ["..", ".", "", "../secret", "a\\b"]) expect(() => files.join(folder, name)).toThrow();
  });

  it("moves folders and files over what was there", async () => {
    const [from, to] = [files.join(files.cache, "from") + "/", files.join(files.cache, "deep", "to") + "/"];
    await files.writeText(`${from}new`, "new");
    await files.writeText(`${to}old`, "old");
    await files.move(from, to);
    // The target folder is replaced, not merged: "old" is gone, and the source lists as empty
    // instead of failing.
    expect([await files.list(from), await files.list(to)]).toEqual([[], ["new"]]);
    await files.copy(`${to}new`, `${to}copy`);
    expect(await files.readText(`${to}copy`)).toBe("new");
    await files.delete(to);
    // Deleting what is already gone must succeed.
    await files.delete(to);
    expect(await files.info(to)).toBeUndefined();
  });

  it("reads and writes at any place of an open file", async () => {
    const uri = files.join(files.temporary, "log");
    const file = await files.open(uri);
    await file.write(0, new Uint8Array([1, 2, 3, 4, 5]));
    await file.write(1, new Uint8Array([9, 9]));
    // The second write replaces only positions 1 and 2, and asking for 100 bytes returns the 5
    // that exist.
    expect([...(await file.read(0, 100))]).toEqual([1, 9, 9, 4, 5]);
    expect(await file.size()).toBe(5);
    await file.close();
    expect([...(await files.readBytes(uri, { offset: 1, length: 1 }))]).toEqual([9]);
  });
});

it("lets a test break and slow down the device", async () => {
  // The fault hits one call only, so the same write succeeds when it is repeated.
  platformFaults.next("keyValue.set", new Error("disk full"));
  await expect(keyValue.set("draft", "text")).rejects.toThrow("disk full");
  await keyValue.set("draft", "text");
  platformFaults.delay("keyValue", 20);
  const start = systemClock.now();
  expect(await keyValue.get("draft")).toBe("text");
  expect(systemClock.now() - start).toBeGreaterThanOrEqual(18);
});

it("has frames without a screen, and drops the cancelled ones", async () => {
  const seen: string[] = [];
  systemClock.cancelFrame(systemClock.requestFrame(() => seen.push("cancelled")));
  // This frame was requested after the cancelled one, so once it runs, the other would have left
  // its mark.
  await new Promise<void>((resolve) => systemClock.requestFrame(() => resolve()));
  expect(seen).toEqual([]);
});

it("hashes and encodes bytes", async () => {
  expect(await sha256(new Uint8Array([97, 98, 99]))).toMatch(/^ba7816bf.*15ad$/);
  expect([...fromBase64(toBase64(new Uint8Array([0, 250, 255])))]).toEqual([0, 250, 255]);
});

it("moves a fake clock through timers and the promises between them", async () => {
  const clock = createFakeClock(1_000);
  const seen: string[] = [];
  const note = (name: string) => () => void seen.push(`${name} ${clock.now()}`);
  const interval = clock.setInterval(note("every"), 40);
  clock.setTimeout(async () => {
    await Promise.resolve();
    clock.setTimeout(note("nested"), 10);
  }, 50);
  clock.clearTimeout(clock.setTimeout(note("cleared"), 5));
  await clock.advance(100);
  clock.clearInterval(interval);
  await clock.advance(100);
  // The interval fires at 1040 and 1080. The timeout at 1050 awaits a promise before it sets its
  // own timer, which still fires at 1060 within the same advance. The second advance adds nothing,
  // because the interval is cleared.
  expect(seen).toEqual(["every 1040", "nested 1060", "every 1080"]);
});
