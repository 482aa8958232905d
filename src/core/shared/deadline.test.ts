import { withDeadline } from "./deadline";

const ended = (signal: AbortSignal) =>
  new Promise<string>((resolve) => signal.addEventListener("abort", () => resolve("ended")));

test("a job that hears nothing ends by itself, or with whoever waits for it", async () => {
  expect(await withDeadline(10, new AbortController().signal, ended)).toBe("ended");

  const leaving = new AbortController();
  const job = withDeadline(60_000, leaving.signal, ended);
  leaving.abort();
  expect(await job).toBe("ended");
  expect(await withDeadline(60_000, leaving.signal, async ({ aborted }) => aborted)).toBe(true);
});
