import { withDeadline } from "./deadline";

/** A job that never answers, and notes when its signal is aborted. */
const silent = (ends: string[]) => (signal: AbortSignal) => {
  signal.addEventListener("abort", () => ends.push("ended"));
  return new Promise<string>(() => undefined);
};

test("a job that hears nothing ends by itself, or with whoever waits for it", async () => {
  const ends: string[] = [];
  await expect(withDeadline(10, silent(ends))).rejects.toThrow("out of time");

  const leaving = new AbortController();
  const job = withDeadline(60_000, silent(ends), { left: leaving.signal });
  leaving.abort();
  await expect(job).rejects.toThrow("out of time");
  expect(ends).toEqual(["ended", "ended"]);
  await expect(withDeadline(60_000, async () => "too late", { left: leaving.signal })).rejects.toThrow("out of time");
});

test("what a job leaves running ends with it", async () => {
  const ends: string[] = [];
  const job = async (signal: AbortSignal) => {
    void silent(ends)(signal);
    return "done";
  };
  expect(await withDeadline(60_000, job)).toBe("done");
  expect(ends).toEqual(["ended"]);
});
