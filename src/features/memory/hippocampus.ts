import { createStore } from "zustand";
import { t } from "@/core/i18n";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage, companionRPCErrorReason } from "@/core/rpc/failureTexts";
import type { HippocampusState, LoomTurn } from "@/core/rpc/gen/companion/v1/companion_pb";
import { createRequestIds } from "@/core/shared/requestIds";
import { withRestoredText } from "@/data/drafts/chatDrafts";
import type { Clock, Timer } from "@/platform/clock";
import type { Answer } from "@/session/askServer";
import type { PendingLoomSend } from "./loom/loomRows";
import { posterFileName, posterLabels, type PosterItem } from "./personality/poster";

/** How long after a reload the next one follows, while the server works. */
const FOLLOW_MS = 2500;
const SEND_MS = 30_000;
const ASSESSMENT_MS = 190_000;

export interface MemoryEntryRef {
  id: string;
  kind: string;
}

export type HippocampusTab = "loom" | "personality";
export type LoomDecision = "confirm" | "cancel" | "undo";
type HippocampusAction = "loom" | "assessment" | LoomDecision;

interface HippocampusParts {
  beingId: string;
  clock: Clock;
  /** With the session's newest token and a deadline; silent once the user has signed out. */
  ask<Data>(call: (client: CompanionClient) => Promise<Data>, deadlineMs?: number): Promise<Answer<Data>>;
  /** Throws for a text that mustn't leave the device. */
  checkText(text: string): void;
  reachRevision(revision: bigint): Promise<void>;
  language(): string;
  /** Whether turns may be sent and decided. */
  isEditable(): boolean;
  /** What the user is writing. */
  line: { read(): string; write(text: string): void };
  /** Gives the address of the file. */
  savePoster(png: Uint8Array, fileName: string): Promise<string>;
}

export interface HippocampusView {
  data?: HippocampusState;
  loadFailure: string;
  /** How the last action failed, until the next one or until it turns out to have been done. */
  message: string;
  /** The tab that the message belongs to. */
  messageTab: HippocampusTab;
  activeAction: HippocampusAction | "";
  pendingSend?: PendingLoomSend;
  /** The memory that the next turn is about. */
  revisionEntry?: MemoryEntryRef;
  /** The open questionnaire; empty for the personality type. */
  questionnaireId: string;
  isSharing: boolean;
  posterUri: string;
}

/** A request that failed on its way: the server may have carried it out all the same. */
interface Doubt {
  message: string;
  isDone(data: HippocampusState): boolean;
  onDone(): void;
}

export type Hippocampus = ReturnType<typeof createHippocampus>;

const isSame = (one: MemoryEntryRef, other: MemoryEntryRef) => one.id === other.id && one.kind === other.kind;

const newestResult = (data: HippocampusState, questionnaireId: string): string | undefined =>
  questionnaireId
    ? data.assessmentHistory.find((run) => run.questionnaireId === questionnaireId)?.id
    : data.assessment?.id;

/**
 * What a being remembers and who it is, as the server last told, and what the user asks to change. All pages of the
 * being share it, so nothing that is under way ends with a page or a tab.
 */
export function createHippocampus(parts: HippocampusParts) {
  const { beingId, clock, line } = parts;
  const store = createStore<HippocampusView>(() => ({
    loadFailure: "",
    message: "",
    messageTab: "loom",
    activeAction: "",
    questionnaireId: "",
    isSharing: false,
    posterUri: "",
  }));
  const { getState: get, setState: set } = store;

  /** Answers are numbered by when they were asked for: an older one never replaces a newer one. */
  let asked = 0;
  let shown = 0;
  /** How many pages are in front; while one page covers another, both are for a moment. */
  let viewers = 0;
  let timer: Timer | undefined;
  let quietReloads = 0;
  /** Set at once, while `activeAction` waits to be drawn: two quick taps start one action. */
  let isActing = false;
  const doubts = new Map<string, Doubt>();
  const sends = createRequestIds();
  const assessments = createRequestIds();

  function show(data: HippocampusState, number: number): void {
    if (number < shown) return;
    shown = number;
    const { revisionEntry } = get();
    const isKnown = revisionEntry && data.entries.some((entry) => isSame(entry, revisionEntry));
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
    if (viewers === 0 || isActing || !(isRunning || doubts.size > 0)) return;
    const isWell = isRunning && get().loadFailure === "";
    quietReloads = isWell ? 0 : quietReloads + 1;
    timer = clock.setTimeout(() => void reload(), FOLLOW_MS * 2 ** Math.min(quietReloads, 4));
  }

  interface Step {
    action: HippocampusAction;
    call(client: CompanionClient): Promise<HippocampusState>;
    deadlineMs?: number;
    isDone(data: HippocampusState): boolean;
    onDone?(): void;
    /** The server has said no: asking again is a new request. */
    onRefused?(): void;
  }

  /** Resolves to whether the server has done it. */
  async function act({ action, call, deadlineMs, isDone, onDone, onRefused }: Step): Promise<boolean> {
    isActing = true;
    clock.clearTimeout(timer);
    const kind = action === "loom" || action === "assessment" ? action : "decision";
    doubts.delete(kind);
    set({ activeAction: action, message: "", messageTab: action === "assessment" ? "personality" : "loom" });
    const number = ++asked;
    const answer = await parts.ask(call, deadlineMs);
    let isHeld = answer.kind === "answered";
    if (answer.kind === "answered") {
      onDone?.();
      show(answer.data, number);
      await parts
        .reachRevision(answer.data.requiredRevision)
        .catch((failure) => set({ message: companionRPCErrorMessage(failure, "errors.local.savedOffline") }));
      await reload();
    } else if (answer.kind === "failed") {
      const message = companionRPCErrorMessage(answer.failure, "hippocampus.actionFailed");
      let isSettled = false;
      doubts.set(kind, { message, isDone, onDone: () => ((isSettled = true), onDone?.()) });
      set({ message });
      const fresh = await reload();
      isHeld = isSettled;
      // Without a fresh state, an earlier try of the same request may still turn out to have been done.
      if (!isHeld && fresh && companionRPCErrorReason(answer.failure)) {
        doubts.delete(kind);
        onRefused?.();
      }
    }
    isActing = false;
    set({ activeAction: "", pendingSend: undefined });
    if (answer.kind !== "ended") follow();
    return isHeld;
  }

  /** Resolves to whether the server has the turn: then the composer may let go of the text. */
  async function send(text: string): Promise<boolean> {
    const { data, revisionEntry } = get();
    if (!text || !data || isActing || !parts.isEditable()) return false;
    try {
      parts.checkText(text);
    } catch (failure) {
      set({ message: companionRPCErrorMessage(failure, "errors.local.serverUnavailable"), messageTab: "loom" });
      return false;
    }
    const id = sends.idFor([text, revisionEntry]);
    let isWaiting = true;
    set({ pendingSend: { id, text } });
    const isHeld = await act({
      action: "loom",
      call: (client) =>
        client.sendLoomMessage(
          {
            beingId,
            requestId: id,
            version: data.version,
            text,
            language: parts.language(),
            memoryKind: revisionEntry?.kind,
            memoryId: revisionEntry?.id,
          },
          { timeoutMs: SEND_MS },
        ),
      deadlineMs: SEND_MS,
      isDone: ({ turns }) => turns.some((turn) => turn.id === id),
      onDone() {
        sends.succeeded();
        set({ revisionEntry: undefined });
        // Found out later: the text went back to the composer meanwhile.
        if (!isWaiting && line.read().trim() === text) line.write("");
      },
      onRefused: sends.succeeded,
    });
    isWaiting = false;
    return isHeld;
  }

  async function decide(decision: LoomDecision, turnId: string): Promise<void> {
    const { data } = get();
    if (!data || isActing || !parts.isEditable()) return;
    const { version } = data;
    const isDone: Record<LoomDecision, (turn: LoomTurn) => boolean> = {
      confirm: ({ status }) => status === "applied",
      cancel: ({ status }) => status === "cancelled",
      undo: ({ undone }) => undone,
    };
    await act({
      action: decision,
      call: (client) =>
        decision === "undo"
          ? client.undoLoomChange({ beingId, turnId, version })
          : client.resolveLoomChange({ beingId, turnId, version, decision, correctionPreviewVersion: 1 }),
      isDone: ({ turns }) => turns.some((turn) => turn.id === turnId && isDone[decision](turn)),
    });
  }

  /** `allowPaid`: the user has agreed to the shown prices. A lost answer isn't paid for twice. */
  async function assess(allowPaid: boolean): Promise<void> {
    const { data, questionnaireId } = get();
    if (!data || isActing) return;
    const before = newestResult(data, questionnaireId);
    const requestId = assessments.idFor(questionnaireId);
    await act({
      action: "assessment",
      call: (client) =>
        client.assessBeingPersonality(
          {
            beingId,
            requestId,
            language: parts.language(),
            allowPaid,
            questionnaireId,
            quotedInputPrice: data.assessmentInputPrice,
            quotedOutputPrice: data.assessmentOutputPrice,
          },
          { timeoutMs: ASSESSMENT_MS },
        ),
      deadlineMs: ASSESSMENT_MS,
      isDone: (fresh) => newestResult(fresh, questionnaireId) !== before,
      onDone: assessments.succeeded,
      onRefused: assessments.succeeded,
    });
  }

  async function sharePoster(
    item: PosterItem | undefined,
    name: string,
    questionId = "",
    includeAnswer = false,
    includeIdentity = false,
  ): Promise<void> {
    if (!item || get().isSharing) return;
    set({ isSharing: true, message: "", messageTab: "personality" });
    const labels = posterLabels(item.typeCode, name, t);
    const poster = { beingId, assessmentId: item.id, questionId, includeAnswer, includeIdentity, labels };
    const answer = await parts.ask(async (client) => {
      const { png } = await client.renderPersonalityPoster(poster);
      return parts.savePoster(png, posterFileName(item.typeCode, clock.now()));
    });
    set({ isSharing: false });
    if (answer.kind === "answered") set({ posterUri: answer.data });
    if (answer.kind === "failed") {
      set({ message: companionRPCErrorMessage(answer.failure, "hippocampus.posterFailed") });
    }
  }

  /** Resolves to a failure's text, or "" once the memory is gone. */
  async function removeEntry({ id, kind }: MemoryEntryRef): Promise<string> {
    const answer = await parts.ask((client) => client.deleteHippocampusEntry({ beingId, kind, entryId: id }));
    const fresh = await reload();
    // The answer may be what got lost.
    const isGone = fresh && !fresh.entries.some((entry) => isSame(entry, { id, kind }));
    if (answer.kind !== "failed" || isGone) {
      const { revisionEntry } = get();
      if (revisionEntry && isSame(revisionEntry, { id, kind })) set({ revisionEntry: undefined });
      return "";
    }
    return companionRPCErrorMessage(answer.failure, "hippocampus.actionFailed");
  }

  return {
    store,
    reload,
    send,
    decide,
    assess,
    sharePoster,
    removeEntry,
    /** A page has come to the front; gives the way back. */
    follow(): () => void {
      viewers++;
      void reload();
      return () => {
        viewers--;
        if (viewers === 0) clock.clearTimeout(timer);
      };
    },
    setRevisionEntry: (revisionEntry?: MemoryEntryRef) => set({ revisionEntry }),
    openQuestionnaire: (questionnaireId: string) => set({ questionnaireId }),
    closePoster: () => set({ posterUri: "" }),
    /** Puts a failed turn's text back, to be sent again; what was typed since stays. */
    retry: (text: string) => line.write(withRestoredText(line.read(), text)),
  };
}
