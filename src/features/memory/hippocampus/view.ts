import { createStore, type StoreApi } from "zustand";
import type { CompanionClient } from "@/core/rpc/client";
import type { HippocampusState } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Clock } from "@/platform/clock";
import type { Answer } from "@/session/server/askServer";
import type { PendingLoomSend } from "../loom/loomRows";

export interface MemoryEntryRef {
  id: string;
  kind: string;
}

export const isSameEntry = (one: MemoryEntryRef, other: MemoryEntryRef) =>
  one.id === other.id && one.kind === other.kind;

export type HippocampusTab = "loom" | "personality";
export type LoomDecision = "confirm" | "cancel" | "undo";
export type HippocampusAction = "loom" | "assessment" | LoomDecision;

export interface HippocampusParts {
  beingId: string;
  clock: Clock;
  /** Calls the server with the session's newest token and a deadline. Reports nothing after the user has signed out. */
  ask<Data>(call: (client: CompanionClient) => Promise<Data>, deadlineMs?: number): Promise<Answer<Data>>;
  /** Throws for a text that mustn't leave the device. */
  checkText(text: string): void;
  reachRevision(revision: bigint): Promise<void>;
  language(): string;
  /** Whether turns may be sent and decided. */
  isEditable(): boolean;
  /** What the user is writing. */
  line: { read(): string; write(text: string): void };
  /** Stores the picture and resolves with its file address. */
  savePoster(png: Uint8Array, fileName: string): Promise<string>;
  /**
   * Called when an action ends while none of the being's pages is in front. `failure` is the text to show, or "" on
   * success.
   */
  tellElsewhere(action: HippocampusAction, failure: string): void;
}

export interface HippocampusView {
  data?: HippocampusState;
  loadFailure: string;
  /** Why the last action failed. Cleared by the next action, or when the server turns out to have carried it out. */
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
  /** Number of the current visit. A poster that is finished after its visit has ended isn't shown in the next one. */
  visit: number;
}

export type ViewStore = StoreApi<HippocampusView>;

export const newVisit = { loadFailure: "", message: "", revisionEntry: undefined, questionnaireId: "", posterUri: "" };

export const createView = (): ViewStore =>
  createStore<HippocampusView>(() => ({
    ...newVisit,
    messageTab: "loom",
    activeAction: "",
    isSharing: false,
    visit: 0,
  }));
