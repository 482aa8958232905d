import { takeBackFeedback } from "../feedback/feedback";

const methods = new WeakMap<object, string>();
const texts = new Map<string, string>();

const methodOf = (failure: unknown) => (failure instanceof Error ? methods.get(failure) : undefined);

/** The call that a failure comes from, so that what is told of it can be taken back. */
export function noteFailedCall(method: string, failure: unknown): void {
  if (failure instanceof Error) methods.set(failure, method);
}

export function noteToldFailure(failure: unknown, text: string): void {
  const method = methodOf(failure);
  if (method) texts.set(method, text);
}

/** Whoever has tried again and got it done mustn't read any more that it can't be done. */
export function takeBackFailure(method: string): void {
  const text = texts.get(method);
  if (text === undefined) return;
  texts.delete(method);
  takeBackFeedback(text);
}

/** Its call has come too late: what it was to do is done. */
export const takeBackAsDone = (failure: unknown): void => takeBackFailure(methodOf(failure) ?? "");
