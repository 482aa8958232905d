import { createSharedWork } from "./sharedWork";

const settled = () => new Promise((resolve) => setImmediate(resolve));

test("a job runs once for all who wait, ends with the last of them, and starts anew for the next", async () => {
  const { join, abortAll } = createSharedWork(() => new Error("gave up"));
  const signals: AbortSignal[] = [];
  const job = (signal: AbortSignal) => {
    signals.push(signal);
    return new Promise<string>((resolve, reject) => {
      signal.addEventListener("abort", () => reject(new Error("aborted")));
      if (signals.length === 2) resolve("done");
    });
  };
  const [one, other] = [new AbortController(), new AbortController()];
  const waits = [one, other].map(({ signal }) => join("key", signal, job).catch(String));
  await settled();
  one.abort();
  expect(await waits[0]).toBe("Error: gave up");
  expect(signals.map(({ aborted }) => aborted)).toEqual([false]);
  other.abort();
  expect(signals.map(({ aborted }) => aborted)).toEqual([true]);
  expect(await join("key", undefined, job)).toBe("done");

  const last = join("key", undefined, job).catch(String);
  await settled();
  abortAll();
  expect(await last).toBe("Error: aborted");
});
