import { systemClock, type Timer } from "@/platform/clock";

/** As long as the brand may wait for a server that is there but slow. Its answer counts whenever it comes. */
export const PATIENCE_MS = 3_000;

/** What the server answers, or what `meanwhile` gives once that takes too long; undefined there means to wait on. */
export async function answerOrMeanwhile<Answer>(
  answer: Promise<Answer>,
  meanwhile: () => Promise<Answer | undefined>,
): Promise<Answer> {
  let timer: Timer | undefined;
  const early = new Promise<Answer | undefined>((resolve) => {
    timer = systemClock.setTimeout(() => void meanwhile().then(resolve, () => resolve(undefined)), PATIENCE_MS);
  });
  const first = await Promise.race([answer, early]).finally(() => systemClock.clearTimeout(timer));
  return first === undefined ? answer : first;
}
