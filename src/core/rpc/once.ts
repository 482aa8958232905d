import { Code, ConnectError } from "@connectrpc/connect";
import { PATIENCE_MS, withDeadline } from "../shared/deadline";
import { isUnanswered } from "./failureTexts";

interface Creation<Result> {
  /** What makes a second try the same one. */
  content: unknown;
  send(): Promise<Result>;
  /** What an earlier `send` has made, though its answer got lost. */
  find(): Promise<Result | undefined>;
}

/**
 * For what the server would make twice when it is asked twice: after a lost answer, and before the next try of the same,
 * this looks whether it is there.
 */
export function createOnce<Result>() {
  let inDoubt: { text: string; find: Creation<Result>["find"] } | undefined;

  return async ({ content, send, find }: Creation<Result>): Promise<Result> => {
    const text = JSON.stringify(content);
    const earlier = inDoubt?.text === text ? inDoubt : { text, find };
    const made = earlier === inDoubt && (await earlier.find());
    inDoubt = undefined;
    if (made) return made;
    const result = await sendOrFind(send, () => {
      inDoubt = earlier;
      return earlier.find();
    });
    inDoubt = undefined;
    return result;
  };
}

const LEAST_PATIENCE_MS = 5_000;

/** Forms wait for what follows a lost answer, too: on a dead connection both calls end about when one alone would. */
const withinPatience = <Result>(startedAt: number, next: () => Promise<Result>, failure: unknown) =>
  withDeadline(Math.max(LEAST_PATIENCE_MS, PATIENCE_MS - (Date.now() - startedAt)), next, {
    failure: ConnectError.from(failure),
  });

/** Phones and browsers send a request again by themselves when its connection breaks: the second one is refused so. */
const REFUSES_REPEATS = [Code.Aborted, Code.AlreadyExists, Code.FailedPrecondition, Code.NotFound];

/** After a lost answer this looks whether the server has done it all the same; `find` gives what it has to show for it. */
export async function sendOrFind<Result>(
  send: () => Promise<Result>,
  find: () => Promise<Result | undefined>,
): Promise<Result> {
  const startedAt = Date.now();
  try {
    return await send();
  } catch (failure) {
    const mayBeDone = isUnanswered(failure) || REFUSES_REPEATS.includes(ConnectError.from(failure).code);
    const late = mayBeDone && (await withinPatience(startedAt, find, failure).catch(() => undefined));
    if (!late) throw failure;
    return late;
  }
}

/** For what the server does once, however often it is asked: after a lost answer this asks again. */
export async function askTwice<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const startedAt = Date.now();
  try {
    return await send();
  } catch (failure) {
    if (!isUnanswered(failure)) throw failure;
    return withinPatience(startedAt, send, failure);
  }
}

/** What isn't there any more is deleted, whoever has done it: then there is no answer to give. */
export async function deleteOnce<Answer>(send: () => Promise<Answer>): Promise<Answer | undefined> {
  return askTwice(send).catch((failure: unknown) => {
    if (ConnectError.from(failure).code !== Code.NotFound) throw failure;
    return undefined;
  });
}
