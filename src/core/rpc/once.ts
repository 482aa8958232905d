import { Code, ConnectError } from "@connectrpc/connect";
import { PATIENCE_MS, withDeadline } from "../shared/deadline";
import { isUnanswered } from "./failureTexts";
import { takeBackAsDone } from "./toldFailures";

type Find<Result> = () => Promise<Result | undefined>;

interface Creation<Result> {
  /** What makes a second try the same one. */
  content: unknown;
  /** What else goes along: it may be another by the second try. */
  extras?: readonly unknown[];
  send(): Promise<Result>;
  /** What an earlier `send` has made, though its answer got lost. */
  find: Find<Result>;
  /** The latest try before the app was started got no answer. */
  isInDoubt?: boolean;
  /** Brings the new extras to what an earlier try has made. */
  amend?(made: Result): Promise<Result>;
  /** How long the form waits for all of it. */
  patienceMs?: number;
}

/**
 * For what the server would make twice when it is asked twice: after a lost answer, and before the next try of the same,
 * this looks whether it is there. Whoever leaves a form and comes back while it is being made gets that one.
 */
export function createOnce<Result>() {
  let inDoubt: { text: string; find: Find<Result>; extras: readonly unknown[]; failure: unknown } | undefined;
  let running: { text: string; made: Promise<Result> } | undefined;

  async function make(text: string, creation: Creation<Result>): Promise<Result> {
    const { send, extras = [], amend, patienceMs = PATIENCE_MS } = creation;
    const endsAt = Date.now() + patienceMs;
    const earlier = inDoubt?.text === text ? inDoubt : undefined;
    const find = earlier?.find ?? creation.find;
    const made = (earlier || creation.isInDoubt) && (await withDeadline(patienceMs / 3, find, { failure: silence() }));
    if (made) {
      const hasAll = extras.every((extra, place) => extra === earlier?.extras[place]);
      const result = hasAll || !amend ? made : await amend(made);
      takeBackAsDone(earlier?.failure);
      inDoubt = undefined;
      return result;
    }
    inDoubt = undefined;
    const look = (failure: unknown) => {
      inDoubt = { text, find, extras, failure };
      return find();
    };
    const result = await sendOrFind(send, look, endsAt - Date.now());
    inDoubt = undefined;
    return result;
  }

  return (creation: Creation<Result>): Promise<Result> => {
    const text = JSON.stringify(creation.content);
    if (running?.text === text) return running.made;
    const current = { text, made: make(text, creation) };
    running = current;
    const end = () => {
      if (running === current) running = undefined;
    };
    current.made.then(end, end);
    return current.made;
  };
}

const silence = () => new ConnectError("no answer", Code.DeadlineExceeded);

/** What a form keeps of its patience to learn what became of a lost answer. */
const LOOK_MS = 5_000;

/** A form waits for both steps together: what came later would go unheard. */
async function withinPatience<Result>(
  patienceMs: number,
  first: () => Promise<Result>,
  afterFailure: (failure: unknown) => Promise<Result>,
): Promise<Result> {
  const endsAt = Date.now() + patienceMs;
  try {
    return await withDeadline(patienceMs - LOOK_MS, first, { failure: silence() });
  } catch (failure) {
    return withDeadline(endsAt - Date.now(), () => afterFailure(failure), { failure: ConnectError.from(failure) });
  }
}

/** Phones and browsers send a request again by themselves when its connection breaks: the second one is refused so. */
const REFUSES_REPEATS = [Code.Aborted, Code.AlreadyExists, Code.FailedPrecondition, Code.NotFound];

/** After a lost answer this looks whether the server has done it all the same; `find` gives what it has to show for it. */
export const sendOrFind = <Result>(
  send: () => Promise<Result>,
  find: (failure: unknown) => Promise<Result | undefined>,
  patienceMs = PATIENCE_MS,
): Promise<Result> =>
  withinPatience(patienceMs, send, async (failure) => {
    const mayBeDone = isUnanswered(failure) || REFUSES_REPEATS.includes(ConnectError.from(failure).code);
    const late = mayBeDone && (await find(failure).catch(() => undefined));
    if (!late) throw failure;
    takeBackAsDone(failure);
    return late;
  });

/** For what the server does once, however often it is asked: after a lost answer this asks again. */
export const askTwice = <Answer>(send: () => Promise<Answer>, again = send): Promise<Answer> =>
  withinPatience(PATIENCE_MS, send, async (failure) => {
    if (!isUnanswered(failure)) throw failure;
    return again();
  });

/** What isn't there any more is deleted, whoever has done it: then there is no answer to give. */
export async function deleteOnce<Answer>(send: () => Promise<Answer>): Promise<Answer | undefined> {
  return askTwice(send).catch((failure: unknown) => {
    if (ConnectError.from(failure).code !== Code.NotFound) throw failure;
    takeBackAsDone(failure);
    return undefined;
  });
}
