import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, companionRPCErrorReason, isUnanswered } from "@/core/rpc/failureTexts";
import type { HippocampusState } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Timer } from "@/platform/clock";
import { isSameEntry, type HippocampusAction, type HippocampusParts, type ViewStore } from "./view";

/** How long after a reload the next one follows, while the server works. */
const FOLLOW_MS = 2500;

export interface Action {
  action: HippocampusAction;
  call(client: CompanionClient): Promise<HippocampusState>;
  deadlineMs?: number;
  isDone(data: HippocampusState): boolean;
  onDone?(): void;
  /** The server has said no: asking again is a new request. */
  onRefused?(): void;
}

/** A request that failed on its way: the server may have carried it out all the same. */
interface Doubt extends Pick<Action, "isDone"> {
  message: string;
  onDone(): void;
}

export type Exchange = ReturnType<typeof createExchange>;

/** What the server last told of a being, and one change at a time. */
export function createExchange({ beingId, clock, ...parts }: HippocampusParts, store: ViewStore) {
  const { getState: get, setState: set } = store;
  /** Answers are numbered by when they were asked for: an older one never replaces a newer one. */
  let asked = 0;
  let shown = 0;
  /** How many pages are in front; while one page covers another, both are for a moment. */
  let viewers = 0;
  let timer: Timer | undefined;
  let quietReloads = 0;
  /** The server didn't answer: nothing else tells when it does again. */
  let isCutOff = false;
  /** Set at once, while `activeAction` waits to be drawn: two quick taps start one action. */
  let isActing = false;
  const doubts = new Map<string, Doubt>();

  function show(data: HippocampusState, number: number): void {
    if (number < shown) return;
    shown = number;
    const { revisionEntry } = get();
    const isKnown = revisionEntry && data.entries.some((entry) => isSameEntry(entry, revisionEntry));
    set({ data, loadFailure: "", revisionEntry: isKnown ? revisionEntry : undefined });
    for (const [kind, doubt] of doubts) {
      if (!doubt.isDone(data)) continue;
      doubts.delete(kind);
      doubt.onDone();
      if (get().message === doubt.message) set({ message: "" });
    }
  }

  /** Never fails; gives the fresh state, if there is one. */
  async function reload(): Promise<HippocampusState | undefined> {
    clock.clearTimeout(timer);
    const number = ++asked;
    const answer = await parts.ask((client) => client.getHippocampus({ beingId }));
    if (answer.kind === "answered") show(answer.data, number);
    isCutOff = answer.kind === "failed" && isUnanswered(answer.failure);
    if (answer.kind === "failed" && number > shown) {
      set({ loadFailure: companionRPCErrorMessage(answer.failure, "hippocampus.loadFailed") });
    }
    if (answer.kind !== "ended") follow();
    return answer.kind === "answered" ? answer.data : undefined;
  }

  /** The server tells of its stages, but not of its end. */
  function follow(): void {
    clock.clearTimeout(timer);
    const isRunning = get().data?.turns.some(({ status }) => status === "running") ?? false;
    if (viewers === 0 || isActing || !(isRunning || isCutOff || doubts.size > 0)) return;
    const isWell = isRunning && get().loadFailure === "";
    quietReloads = isWell ? 0 : quietReloads + 1;
    timer = clock.setTimeout(() => void reload(), FOLLOW_MS * 2 ** Math.min(quietReloads, 4));
  }

  async function accept(data: HippocampusState, number: number, onDone?: () => void): Promise<void> {
    onDone?.();
    show(data, number);
    await parts
      .reachRevision(data.requiredRevision)
      .catch((failure) => set({ message: companionRPCErrorMessage(failure, "errors.local.savedOffline") }));
    await reload();
  }

  /** Resolves to whether the server has done it all the same. */
  async function lookAfter(failure: unknown, kind: string, { isDone, onDone, onRefused }: Action): Promise<boolean> {
    const message = companionRPCErrorMessage(failure, "hippocampus.actionFailed");
    let isSettled = false;
    doubts.set(kind, { message, isDone, onDone: () => ((isSettled = true), onDone?.()) });
    set({ message });
    const fresh = await reload();
    // Without a fresh state, an earlier try of the same request may still turn out to have been done.
    if (!isSettled && fresh && companionRPCErrorReason(failure)) {
      doubts.delete(kind);
      onRefused?.();
    }
    return isSettled;
  }

  /** Resolves to whether the server has done it. */
  async function act(step: Action): Promise<boolean> {
    const { action, call, deadlineMs, onDone } = step;
    isActing = true;
    clock.clearTimeout(timer);
    const kind = action === "loom" || action === "assessment" ? action : "decision";
    doubts.delete(kind);
    set({ activeAction: action, message: "", messageTab: action === "assessment" ? "personality" : "loom" });
    const number = ++asked;
    const answer = await parts.ask(call, deadlineMs);
    let isHeld = answer.kind === "answered";
    if (answer.kind === "answered") await accept(answer.data, number, onDone);
    if (answer.kind === "failed") isHeld = await lookAfter(answer.failure, kind, step);
    isActing = false;
    set({ activeAction: "", pendingSend: undefined });
    if (answer.kind !== "ended") {
      follow();
      if (viewers === 0) parts.tellElsewhere(action, isHeld ? "" : get().message);
    }
    return isHeld;
  }

  return {
    reload,
    act,
    isActing: () => isActing,
    /** Something is under way, or nobody knows yet what has become of it. */
    isOpen: () => isActing || doubts.size > 0,
    /** A page has come to the front; gives the way back. */
    follow(): () => void {
      viewers++;
      void reload();
      return () => {
        viewers--;
        if (viewers === 0) clock.clearTimeout(timer);
      };
    },
  };
}
