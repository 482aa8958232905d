import { createLatest, createLimit, createSerialQueue, createSingleFlight } from "./async";

const settle = () => new Promise((resolve) => setTimeout(resolve, 0));

test("callers of one key share a run, and the next call after it starts anew, also after a failure", async () => {
  const singleFlight = createSingleFlight();
  let runs = 0;
  const job = async () => {
    runs++;
    await settle();
    if (runs === 1) throw new Error("offline");
    return runs;
  };
  const both = [singleFlight("a", job), singleFlight("a", job)];
  await expect(Promise.allSettled(both)).resolves.toMatchObject([{ status: "rejected" }, { status: "rejected" }]);
  await expect(singleFlight("a", job)).resolves.toBe(2);
});

test("jobs of one key run in order and a failed one doesn't block the next", async () => {
  const enqueue = createSerialQueue();
  const log: string[] = [];
  const job =
    (name: string, fails = false) =>
    async () => {
      log.push(`${name} starts`);
      await settle();
      log.push(`${name} ends`);
      if (fails) throw new Error(name);
    };
  const first = enqueue("a", job("first", true));
  const second = enqueue("a", job("second"));
  await expect(first).rejects.toThrow("first");
  await second;
  expect(log).toEqual(["first starts", "first ends", "second starts", "second ends"]);
});

test("only the newest run is current", () => {
  const latest = createLatest();
  const older = latest.begin();
  const newer = latest.begin();
  expect([older.isCurrent(), newer.isCurrent()]).toEqual([false, true]);
  latest.cancel();
  expect(newer.isCurrent()).toBe(false);
});

test("so many jobs run at once, the others in the order they came", async () => {
  const limited = createLimit(2);
  const begun: number[] = [];
  const ends: (() => void)[] = [];
  const all = [0, 1, 2, 3].map((name) =>
    limited(() => {
      begun.push(name);
      return new Promise<void>((resolve, reject) => ends.push(name === 0 ? () => reject(new Error()) : resolve));
    }),
  );
  const outcomes = Promise.allSettled(all);
  await settle();
  expect(begun).toEqual([0, 1]);
  ends[0]!();
  await settle();
  expect(begun).toEqual([0, 1, 2]);
  ends[2]!();
  ends[1]!();
  await settle();
  ends[3]!();
  expect((await outcomes).map(({ status }) => status)).toEqual(["rejected", "fulfilled", "fulfilled", "fulfilled"]);
});
