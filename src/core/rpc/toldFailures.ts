import { feedback, onNextFeedback } from "../feedback/feedback";

interface FailedCall {
  method: string;
  /** Nothing of it is open any more. */
  settle?(): void;
}

const calls = new WeakMap<object, FailedCall>();
/** By the call that has failed: others may have failed with the same words. */
const toasts = new Map<string, number>();

const callOf = (failure: unknown) => (failure instanceof Error ? calls.get(failure) : undefined);

/** The call that a failure comes from, so that what is told of it can be taken back. */
export function noteFailedCall(failure: unknown, call: FailedCall): void {
  if (failure instanceof Error) calls.set(failure, call);
}

/** Whoever puts a failure into words shows them next, if at all. */
export function noteToldFailure(failure: unknown, text: string): void {
  const call = callOf(failure);
  if (call) onNextFeedback(text, (toast) => toasts.set(call.method, toast));
}

/** Whoever has tried again and got it done mustn't read any more that it can't be done. */
export function takeBackFailure(method: string): void {
  const toast = toasts.get(method);
  if (toast === undefined) return;
  toasts.delete(method);
  feedback.dismiss(toast);
}

/** Its call has come too late: what it was to do is done. */
export function takeBackAsDone(failure: unknown): void {
  const call = callOf(failure);
  call?.settle?.();
  takeBackFailure(call?.method ?? "");
}
