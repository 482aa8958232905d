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
  /** Stores the line while it is being sent, in case the app ends before the server has confirmed it. */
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
  /** A line that the server has accepted, until a refresh brings its message. */
  takenLine?: { requestId: string; text: string };
  /** The message in the edit sheet, as it was when the sheet opened. */
  edited?: RoleplayMessage;
  /** A changed text that couldn't be saved. It is offered when the user edits that message again. */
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

/** The chat is loaded, and the server isn't writing a reply. */
export const isReady = (state: ConversationState) => state.initialReady && !isReplyRunning(state);

/**
 * True if the user's line may have reached the server. It must be settled before anything else is sent, or it could
 * appear twice.
 */
export const hasLineInDoubt = ({ pending, awaitingRetry }: ConversationState) =>
  awaitingRetry && pending?.kind === "send" && isNewLine(pending);

/**
 * Whether the pending request blocks new ones. An unconfirmed request gives way to the user's next one, unless it is a
 * line: that has to be settled first.
 */
export const isHeldUp = (state: ConversationState) =>
  state.pending !== undefined && (!state.awaitingRetry || hasLineInDoubt(state));

/** Whether the user can request a text or a picture from the server. */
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
    /** True while the chat's screen is in front. Otherwise the chat isn't refreshed, and failures aren't shown. */
    isShown: false,
    tellAnywhere: parts.tell,
    tell: (kind: "error" | "success", text: string) => {
      if (story.isShown) parts.tell(kind, text);
    },
    tellFailure: (failure: unknown, key: string) => story.tell("error", companionRPCErrorMessage(failure, key)),
    /** Blocks other operations until the promise has settled. */
    busyUntil(ended: Promise<unknown>): void {
      store.setState({ busy: true });
      const release = () => store.setState({ busy: false });
      void ended.then(release, release);
    },
  };
  return story;
}

export type Story = ReturnType<typeof createStory>;
