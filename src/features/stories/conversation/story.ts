import { equals } from "@bufbuild/protobuf";
import { createStore } from "zustand";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import {
  RoleplayMessageSchema,
  type RoleplayCard,
  type RoleplayMessage,
} from "@/core/rpc/gen/companion/v1/roleplay_pb";
import type { Clock } from "@/platform/clock";
import { isNewLine, type RoleplayPending } from "./pending";

export const CALL = { timeoutMs: 20_000 };

export interface SentLine {
  id: string;
  text: string;
}

/** What one conversation needs of the app. */
export interface ConversationParts {
  cardId: string;
  chatId: string;
  /** With the session's newest token. */
  client(): CompanionClient;
  clock: Clock;
  newId(): string;
  /** False once the user has signed out: nothing changes or shows any more. */
  holds(): boolean;
  /** Throws for a text that mustn't leave the device. */
  checkText(text: string): void;
  /** The line that the user is writing. */
  line: { read(): string; write(text: string): void };
  /** Keeps the line that is on its way, for the case that the app ends before anyone knows whether it has arrived. */
  keepSent(line: SentLine | undefined): void;
  tell(kind: "error" | "success", text: string): void;
}

export interface ConversationState {
  card?: RoleplayCard;
  /** Oldest first. */
  messages: RoleplayMessage[];
  hasOlder: boolean;
  initialReady: boolean;
  loadError: string;
  /** The card or the chat is no longer there. */
  isGone: boolean;
  imageRunning: boolean;
  draftRunning: boolean;
  /** An operation is under way. */
  busy: boolean;
  pending?: RoleplayPending;
  /** Nobody knows whether the server has the pending request: it can be sent again. */
  awaitingRetry: boolean;
  /** The server has this line, and no refresh has brought it yet. */
  takenLine?: { requestId: string; text: string };
  /** The message in the edit sheet, as it was when the sheet opened. */
  edited?: RoleplayMessage;
  /** What was typed for a message and couldn't be saved: it is there again when that message is edited next. */
  unsavedEdit?: { messageId: bigint; text: string };
  savingEdit: boolean;
}

export const untouched: ConversationState = {
  messages: [],
  hasOlder: false,
  initialReady: false,
  loadError: "",
  isGone: false,
  imageRunning: false,
  draftRunning: false,
  busy: false,
  awaitingRetry: false,
  savingEdit: false,
};

export const isReplyRunning = ({ messages, takenLine }: ConversationState) =>
  takenLine !== undefined || messages.at(-1)?.status === "running";

/** The chat is there, and nothing is written into it. */
export const isReady = (state: ConversationState) => state.initialReady && !isReplyRunning(state);

/** A line that may be on the server: it goes out again before anything else does, or it would be said twice. */
export const hasLineInDoubt = ({ pending, awaitingRetry }: ConversationState) =>
  awaitingRetry && pending?.kind === "send" && isNewLine(pending);

/**
 * Whether the pending request keeps others from starting. Whatever nobody has confirmed gives way to what the user does
 * next, unless it is a line: if it did arrive, the chat shows it.
 */
export const isHeldUp = (state: ConversationState) =>
  state.pending !== undefined && (!state.awaitingRetry || hasLineInDoubt(state));

/** The user can ask for something that the server has to write or paint. */
export const canAsk = (state: ConversationState) =>
  isReady(state) && !state.busy && !state.savingEdit && !isHeldUp(state);

export function mergeRoleplayMessages(
  existing: readonly RoleplayMessage[],
  incoming: readonly RoleplayMessage[],
  replace = true,
): RoleplayMessage[] {
  const byId = new Map(existing.map((message) => [message.id, message]));
  for (const message of incoming) {
    const known = byId.get(message.id);
    // The same message again stays the same object, so that its row needn't be drawn anew with every refresh.
    if (!known || (replace && !equals(RoleplayMessageSchema, known, message))) byId.set(message.id, message);
  }
  return [...byId.values()].sort((one, other) => (one.id < other.id ? -1 : one.id > other.id ? 1 : 0));
}

/** What the pieces of one conversation share. */
export function createStory(parts: ConversationParts) {
  const store = createStore<ConversationState>(() => untouched);
  const story = {
    ...parts,
    chat: { cardId: parts.cardId, chatId: parts.chatId },
    store,
    get: store.getState,
    set: store.setState,
    /** Its screen is in front: otherwise nothing is read again, and nothing told. */
    isShown: false,
    tellAnywhere: parts.tell,
    tell: (kind: "error" | "success", text: string) => {
      if (story.isShown) parts.tell(kind, text);
    },
    tellFailure: (failure: unknown, key: string) => story.tell("error", companionRPCErrorMessage(failure, key)),
    /** Until the promise has ended, no other operation begins. */
    busyUntil(ended: Promise<unknown>): void {
      store.setState({ busy: true });
      const release = () => store.setState({ busy: false });
      void ended.then(release, release);
    },
  };
  return story;
}

export type Story = ReturnType<typeof createStory>;
