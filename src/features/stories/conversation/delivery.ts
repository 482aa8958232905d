import { ConnectError, type Code } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import { ContentModerationError } from "@/core/rpc/moderation";
import type { ChatCopy } from "./chatCopy";
import { isNewLine, isUnconfirmed, type RoleplayPending } from "./pending";
import { CALL, isHeldUp, type Story } from "./story";

/** What a request does on its way to the server and back. */
export interface Steps<Request extends RoleplayPending> {
  kind: Request["kind"];
  /** Whether the pending request is the one that the user asks for, or one that has to be settled first. */
  isAgain(kept: Request): boolean;
  /** Returns undefined if nothing can be requested at the moment. */
  create(): Request | undefined;
  text?(request: Request): string;
  call(
    client: CompanionClient,
    request: Request,
    options: { signal: AbortSignal; timeoutMs: number },
  ): Promise<unknown>;
  onTaken?(request: Request, answer: unknown): void;
  failure: { kept: string; dropped: string };
  /** A refusal tells that the shown messages are out of date. */
  refreshesAfter(code: Code): boolean;
}

type Outcome = { isTaken: boolean; refresh?: Promise<boolean> };

export type Delivery = ReturnType<typeof createDelivery>;

export const settled = { pending: undefined, awaitingRetry: false };

/**
 * Sends all requests of a chat. A request that may have reached the server stays pending and is sent again unchanged.
 */
export function createDelivery(story: Story, copy: Pick<ChatCopy, "refreshConversation">) {
  const { get, set, holds, tellFailure } = story;
  /** The running call, which can be aborted. */
  let calling: { kind: RoleplayPending["kind"]; abort: AbortController } | undefined;

  /** Resolves with true as soon as the server has accepted the request, before the chat is read again. */
  async function deliver<Request extends RoleplayPending>(steps: Steps<Request>): Promise<boolean> {
    const { pending, busy, edited, savingEdit } = get();
    const kept = pending?.kind === steps.kind && steps.isAgain(pending as Request) ? (pending as Request) : undefined;
    if (busy || edited || savingEdit || (!kept && isHeldUp(get()))) return false;
    // Each try is a record of its own, so that a late answer to an earlier one is known as such.
    const asked = kept ? { ...kept } : steps.create();
    if (!asked) return false;
    try {
      story.checkText(steps.text?.(asked) ?? "");
    } catch (failure) {
      // The rules have changed since its first try: it can't be sent again to learn what became of it.
      if (kept && failure instanceof ContentModerationError && failure.code === "APP-CONTENT-001") refuseAgain(asked);
      tellFailure(failure, steps.failure.dropped);
      return false;
    }
    const outcome = carryOut(steps, asked, kept !== undefined);
    story.busyUntil(outcome.then(({ refresh }) => refresh));
    return (await outcome).isTaken;
  }

  async function carryOut<Request extends RoleplayPending>(
    steps: Steps<Request>,
    asked: Request,
    isRepeated: boolean,
  ): Promise<Outcome> {
    const mine = { kind: asked.kind, abort: new AbortController() };
    calling = mine;
    set({ pending: asked, awaitingRetry: isRepeated });
    try {
      const answer = await steps.call(story.client(), asked, { signal: mine.abort.signal, ...CALL });
      if (!holds()) return { isTaken: false };
      // A refresh has already found the request on the server. The same applies in `catch`.
      if (get().pending !== asked) return { isTaken: true };
      set(settled);
      steps.onTaken?.(asked, answer);
      return { isTaken: true, refresh: copy.refreshConversation() };
    } catch (failure) {
      if (!holds()) return { isTaken: false };
      if (get().pending !== asked) return { isTaken: true };
      if (isUnconfirmed(failure)) keep(steps, asked, failure);
      else drop(steps, asked, failure, isRepeated);
      return { isTaken: false };
    } finally {
      if (calling === mine) calling = undefined;
    }
  }

  function keep(steps: Pick<Steps<never>, "failure">, asked: RoleplayPending, failure: unknown): void {
    set({ awaitingRetry: true });
    // The request has often arrived all the same, which the refreshed chat shows.
    void copy.refreshConversation().then(() => {
      if (holds() && get().pending === asked) tellFailure(failure, steps.failure.kept);
    });
  }

  function drop(
    steps: Pick<Steps<never>, "failure" | "refreshesAfter">,
    asked: RoleplayPending,
    failure: unknown,
    isRepeated: boolean,
  ): void {
    tellFailure(failure, steps.failure.dropped);
    if (isRepeated) return refuseAgain(asked);
    set(settled);
    if (steps.refreshesAfter(ConnectError.from(failure).code)) void copy.refreshConversation();
  }

  /**
   * A repeated request was refused, but an earlier try may have succeeded. Only the refreshed chat shows whether it
   * has.
   */
  function refuseAgain(asked: RoleplayPending): void {
    const mayBeSaid = asked.kind === "send" && isNewLine(asked);
    set(mayBeSaid ? { pending: asked, awaitingRetry: true } : settled);
    void copy.refreshConversation().then((isRead) => {
      if (isRead && get().pending === asked) set(settled);
    });
  }

  return {
    deliver,
    /** Aborts the call that sends the user's line. Returns false if there is none. */
    abortSend(): boolean {
      if (calling?.kind !== "send") return false;
      calling.abort.abort();
      return true;
    },
  };
}
