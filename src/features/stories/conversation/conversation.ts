import { equals } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import { createStore } from "zustand";
import { t } from "@/core/i18n";
import type { CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import {
  RoleplayMessageSchema,
  type GetRoleplayMessagesResponse,
  type RoleplayCard,
  type RoleplayMessage,
} from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { ContentModerationError } from "@/core/rpc/moderation";
import { sendOrFind } from "@/core/rpc/once";
import type { Clock, Timer } from "@/platform/clock";
import {
  isNewLine,
  isUnconfirmed,
  type RoleplayPending,
  type RoleplayPendingDraft,
  type RoleplayPendingSend,
} from "./pending";

/** How long after a refresh the next one follows, while the server is making something. */
const FOLLOW_MS = 2000;
const CALL = { timeoutMs: 20_000 };

interface ConversationParts {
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
  savingEdit: boolean;
}

export type Conversation = ReturnType<typeof createConversation>;

const untouched: ConversationState = {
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

/** The chat shows that the server has done what was asked, though nobody said so. */
function isSettled({ pending, messages, imageRunning }: ConversationState): boolean {
  if (pending?.kind !== "image" && pending?.kind !== "selection") return false;
  const message = messages.find(({ id }) => id === pending.messageId);
  if (pending.kind === "selection") return message?.swipeIndex === pending.swipeIndex;
  const { before } = pending;
  return (imageRunning && !before.imageRunning) || (message?.images.length ?? 0) > before.imageCount;
}

function mergeRoleplayMessages(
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

/** What a request does on its way to the server and back. */
interface Steps<Request extends RoleplayPending> {
  kind: Request["kind"];
  /** Nothing when there is nothing to ask for now. */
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

/**
 * One roleplay chat: a copy of its messages that is read again and again, and what the user asks of the server. It
 * outlives its screen, so that neither a renewed session nor a look at another page forgets a request.
 */
export function createConversation(parts: ConversationParts) {
  const { cardId, chatId, clock, line, holds } = parts;
  const chat = { cardId, chatId };
  const store = createStore<ConversationState>(() => untouched);
  const { getState: get, setState: set } = store;

  let isShown = false;
  /** Raised when an answer replaces a message: refreshes begun before know less than the screen. */
  let version = 0;
  let refreshing: { version: number; ended: Promise<void>; next?: Promise<void> } | undefined;
  let wantsAll = false;
  let refreshRequests = 0;
  let failures = 0;
  let timer: Timer | undefined;
  let isLoadingOlder = false;
  /** Set at once, while `busy` waits to be drawn: two quick taps start one operation. */
  let isActing = false;
  let sending: AbortController | undefined;
  /** A line that may be on the server, even if a later try of it was refused. */
  let openLine: RoleplayPendingSend | undefined;

  const tell = (kind: "error" | "success", text: string) => isShown && parts.tell(kind, text);
  const tellFailure = (failure: unknown, key: string) => tell("error", companionRPCErrorMessage(failure, key));
  const replaceMessage = (message: RoleplayMessage) => {
    version++;
    set({ messages: mergeRoleplayMessages(get().messages, [message]) });
  };

  /**
   * Reads the chat again: all that is shown, or what is new. Whoever asks during a refresh gets the one after it, since
   * the running one may have been answered before.
   */
  function refreshConversation(reach: "all" | "newest" = "all"): Promise<void> {
    refreshRequests++;
    wantsAll ||= reach === "all";
    const current = refreshing;
    if (current?.version === version) {
      return (current.next ??= current.ended.then(() => refreshConversation("newest")));
    }
    if (!isShown) return Promise.resolve();
    clock.clearTimeout(timer);
    const refresh: NonNullable<typeof refreshing> = {
      version,
      ended: readChat(version).finally(() => {
        if (refreshing !== refresh) return;
        refreshing = undefined;
        followWork();
      }),
    };
    refreshing = refresh;
    return refresh.ended;
  }

  /** The server doesn't tell how its work gets on, and nothing tells when a broken line is whole again. */
  function followWork(): void {
    clock.clearTimeout(timer);
    const { draftRunning, imageRunning, pending } = get();
    const awaitsDraft = pending?.kind === "draft" && pending.accepted;
    const isWorking = isReplyRunning(get()) || draftRunning || imageRunning || awaitsDraft;
    if (!isShown || !(isWorking || failures > 0)) return;
    timer = clock.setTimeout(() => void refreshConversation("newest"), FOLLOW_MS * 2 ** Math.min(failures, 4));
  }

  const readPage = (beforeId?: bigint) => parts.client().getRoleplayMessages({ ...chat, beforeId }, CALL);

  async function readChat(mine: number): Promise<void> {
    const isCurrent = () => mine === version && isShown && holds();
    const readsAll = wantsAll || !get().initialReady;
    wantsAll = false;
    const knownLine = get().takenLine;
    /** The shown messages reach further back than the page: there are more to read again. */
    const hasGap = ({ messages: [first] }: GetRoleplayMessagesResponse) => {
      const shown = get().messages;
      const until = readsAll ? shown[0] : shown.at(-1);
      return first !== undefined && until !== undefined && first.id > until.id;
    };

    let newest: GetRoleplayMessagesResponse;
    try {
      const [card, page] = await Promise.all([
        readsAll ? parts.client().getRoleplayCard({ cardId }, CALL) : get().card,
        readPage(),
      ]);
      newest = page;
      let last = page;
      const messages = [...page.messages];
      while (isCurrent() && last.hasOlder && hasGap(last)) {
        last = await readPage(last.messages[0]!.id);
        messages.push(...last.messages);
      }
      if (!isCurrent()) return;

      const before = get();
      const [oldest] = before.messages;
      const isPartOfShown = oldest && last.messages[0] && last.messages[0].id > oldest.id;
      set({
        card,
        messages: mergeRoleplayMessages(before.messages, messages),
        hasOlder: isPartOfShown ? before.hasOlder : last.hasOlder,
        imageRunning: newest.imageRunning,
        draftRunning: newest.draftRunning,
        initialReady: true,
        loadError: "",
        takenLine: before.takenLine === knownLine ? undefined : before.takenLine,
      });
      if (isSettled(get())) set({ pending: undefined, awaitingRetry: false });
      failures = 0;
      // The picture may belong to any message.
      if (!readsAll && before.imageRunning && !newest.imageRunning) void refreshConversation();
    } catch (failure) {
      if (!isCurrent()) return;
      if (ConnectError.from(failure).code === Code.NotFound) return set({ ...untouched, isGone: true });
      return loadFailed(failure);
    }

    if (openLine && newest.messages.some(({ requestId }) => requestId === openLine?.id)) confirmLine(openLine);
    const { pending } = get();
    if (pending?.kind === "draft") await readDraft(pending.requestId, isCurrent).catch(loadFailed);
  }

  function loadFailed(failure: unknown): void {
    failures++;
    set({ loadError: companionRPCErrorMessage(failure, "roleplay.loadFailed") });
  }

  /** The line has arrived, though nobody said so. */
  function confirmLine(asked: RoleplayPendingSend): void {
    openLine = undefined;
    const isPending = get().pending === asked;
    if (isPending) set({ pending: undefined, awaitingRetry: false });
    // While the call still waits, whoever began it clears the line.
    if (isPending && sending) sending.abort();
    else clearLine(asked.text);
  }

  /** What was typed behind the sent text stays, and so does a line that has become another. */
  function clearLine(text: string): void {
    const written = line.read();
    if (text && written.startsWith(text)) line.write(written.slice(text.length).trimStart());
  }

  /** Brings the draft into the composer as it grows, unless the user has gone on writing. */
  async function readDraft(requestId: string, isCurrent: () => boolean): Promise<void> {
    const pendingDraft = () => {
      const { pending } = get();
      return isCurrent() && pending?.kind === "draft" && pending.requestId === requestId ? pending : undefined;
    };
    let draft;
    try {
      draft = await parts.client().getRoleplayDraft({ ...chat, requestId }, CALL);
    } catch (failure) {
      const pending = pendingDraft();
      if (!pending) return;
      if (ConnectError.from(failure).code !== Code.NotFound) throw failure;
      // The request may still be on its way. One that the server knew and has forgotten won't end any more.
      if (pending.accepted) endDraft(pending, "", "roleplay.draftFailed");
      return;
    }
    const pending = pendingDraft();
    if (!pending) return;
    const { status, text, errorKey } = draft;
    if (status === "failed") return endDraft(pending, text, errorKey || "roleplay.draftFailed");
    const written = writeDraft(pending, text);
    const isRunning = status === "running";
    set({
      pending: isRunning ? { ...pending, accepted: true, written } : undefined,
      draftRunning: isRunning,
      awaitingRetry: false,
    });
  }

  /** Gives what the composer now has of the draft. */
  function writeDraft({ prefix, written }: RoleplayPendingDraft, text: string): string | undefined {
    const isUntouched = line.read() === (written ?? prefix);
    if (!text || !isUntouched) return written;
    line.write(text);
    return text;
  }

  function endDraft(pending: RoleplayPendingDraft, text: string, errorKey: string): void {
    writeDraft(pending, text || pending.prefix);
    set({ pending: undefined, draftRunning: false, awaitingRetry: false });
    tell("error", t(errorKey, { defaultValue: t("roleplay.draftFailed") }));
  }

  async function older(): Promise<void> {
    const { hasOlder, messages } = get();
    if (isLoadingOlder || !hasOlder || !messages[0]) return;
    isLoadingOlder = true;
    const [requests, mine] = [refreshRequests, version];
    try {
      const page = await readPage(messages[0].id);
      if (!holds() || mine !== version) return;
      set({ messages: mergeRoleplayMessages(get().messages, page.messages, false), hasOlder: page.hasOlder });
      // That refresh didn't reach as far as the messages that have just come.
      if (requests !== refreshRequests) void refreshConversation();
    } catch (failure) {
      if (holds()) tellFailure(failure, "roleplay.loadFailed");
    } finally {
      isLoadingOlder = false;
    }
  }

  /** Until the promise has ended, no other operation begins. */
  function actUntil(ended: Promise<unknown>): void {
    isActing = true;
    set({ busy: true });
    const release = () => {
      isActing = false;
      set({ busy: false });
    };
    void ended.then(release, release);
  }

  /**
   * The way of all requests that make the server work. One that may or may not have arrived stays pending, and goes out
   * again unchanged. True once the server has it, before the chat is read again.
   */
  async function request<Request extends RoleplayPending>(steps: Steps<Request>): Promise<boolean> {
    const { pending: kept, edited, savingEdit } = get();
    if (isActing || edited || savingEdit || (kept && kept.kind !== steps.kind)) return false;
    const asked = (kept as Request | undefined) ?? steps.create();
    if (!asked) return false;
    try {
      parts.checkText(steps.text?.(asked) ?? "");
    } catch (failure) {
      // The rules have changed since its first try: it can't be sent again to learn what became of it.
      if (failure instanceof ContentModerationError && failure.code === "APP-CONTENT-001") {
        set({ pending: undefined, awaitingRetry: false });
      }
      tellFailure(failure, steps.failure.dropped);
      return false;
    }

    let refresh: Promise<void> | undefined;
    const call = new AbortController();
    const carryOut = async (): Promise<boolean> => {
      set({ pending: asked });
      if (asked.kind === "send" && isNewLine(asked)) openLine = asked;
      try {
        const answer = await steps.call(parts.client(), asked, { signal: call.signal, ...CALL });
        if (!holds()) return false;
        // A refresh has found it on the server meanwhile, here as below.
        if (get().pending !== asked) return true;
        set({ pending: undefined, awaitingRetry: false });
        openLine = undefined;
        steps.onTaken?.(asked, answer);
        refresh = refreshConversation();
        return true;
      } catch (failure) {
        if (!holds()) return false;
        if (get().pending !== asked) return true;
        const keeps = isUnconfirmed(failure);
        set({ pending: keeps ? asked : undefined, awaitingRetry: keeps });
        const tell = () => tellFailure(failure, steps.failure[keeps ? "kept" : "dropped"]);
        if (!keeps) tell();
        const refreshes = keeps || kept || steps.refreshesAfter(ConnectError.from(failure).code);
        // What was kept often has arrived: then the chat itself tells.
        if (refreshes) void refreshConversation().then(() => keeps && holds() && get().pending === asked && tell());
        return false;
      }
    };
    if (steps.kind === "send") sending = call;
    const carriedOut = carryOut().finally(() => {
      if (sending === call) sending = undefined;
    });
    actUntil(carriedOut.then(() => refresh));
    return carriedOut;
  }

  const isReady = () => get().initialReady && !isReplyRunning(get());
  const always = () => true;
  const whenOutdated = (code: Code) => code === Code.Aborted;

  /**
   * Another try of a failed exchange, another version of a reply, or else the user's line. True when the server has the
   * given text, which whoever gave it then takes out of the composer.
   */
  async function send(text: string, retryRequestId = "", regenerateMessage?: RoleplayMessage): Promise<boolean> {
    const { pending: kept } = get();
    const isTaken = await request<RoleplayPendingSend>({
      kind: "send",
      create() {
        const isLine = !retryRequestId && !regenerateMessage;
        if (!isReady() || (isLine && !text.trim())) return undefined;
        const revised = regenerateMessage ?? (retryRequestId ? get().messages.at(-1) : undefined);
        return {
          kind: "send",
          id: parts.newId(),
          text: isLine ? text : "",
          retry: retryRequestId,
          regenerate: regenerateMessage?.id ?? 0n,
          revision: revised?.swipeRevision,
        };
      },
      text: (asked) => asked.text,
      call: (client, { id, text: sent, retry, regenerate, revision }, options) =>
        client.sendRoleplayMessage(
          {
            ...chat,
            requestId: id,
            text: sent,
            retryRequestId: retry,
            regenerateMessageId: regenerate,
            expectedSwipeRevision: revision,
          },
          options,
        ),
      onTaken(asked) {
        const hasCome = get().messages.some(({ requestId }) => requestId === asked.id);
        if (isNewLine(asked) && !hasCome) set({ takenLine: { requestId: asked.id, text: asked.text } });
      },
      failure: { kept: "roleplay.sendFailed", dropped: "roleplay.sendFailed" },
      refreshesAfter: whenOutdated,
    });
    if (kept?.kind !== "send") return isTaken;
    // It was the earlier one that went out again.
    if (isTaken) clearLine(kept.text);
    return false;
  }

  /** Lets the server write the user's line, from what is there of it. */
  async function helpReply(): Promise<boolean> {
    const { pending } = get();
    if (pending?.kind === "draft" && pending.accepted) return false;
    return request<RoleplayPendingDraft>({
      kind: "draft",
      create: () =>
        isReady() ? { kind: "draft", requestId: parts.newId(), prefix: line.read(), accepted: false } : undefined,
      text: ({ prefix }) => prefix,
      call: (client, { requestId, prefix }, options) =>
        client.generateRoleplayDraft({ ...chat, requestId, prefix }, options),
      onTaken: (asked) => set({ pending: { ...asked, accepted: true }, draftRunning: true }),
      failure: { kept: "roleplay.draftDeliveryUnknown", dropped: "roleplay.draftFailed" },
      refreshesAfter: always,
    });
  }

  async function selectReply(message?: RoleplayMessage, swipeIndex?: number): Promise<boolean> {
    if (isReplyRunning(get())) return false;
    return request({
      kind: "selection",
      create: () =>
        message && swipeIndex !== undefined
          ? {
              kind: "selection" as const,
              messageId: message.id,
              swipeIndex,
              expectedSwipeRevision: message.swipeRevision,
            }
          : undefined,
      call: (client, { kind: _, ...selection }, options) =>
        client.selectRoleplayReply({ ...chat, ...selection }, options),
      onTaken: (_, answer) => replaceMessage(answer as RoleplayMessage),
      failure: { kept: "roleplay.saveFailed", dropped: "roleplay.saveFailed" },
      refreshesAfter: whenOutdated,
    });
  }

  const generateImage = (message?: RoleplayMessage) =>
    request({
      kind: "image",
      create: () =>
        message && isReady()
          ? {
              kind: "image" as const,
              requestId: parts.newId(),
              messageId: message.id,
              expectedSwipeRevision: message.swipeRevision,
              before: { imageCount: message.images.length, imageRunning: get().imageRunning },
            }
          : undefined,
      call: (client, { kind: _, before: __, ...image }, options) =>
        client.generateRoleplayImage({ ...chat, ...image }, options),
      failure: { kept: "roleplay.imageDeliveryUnknown", dropped: "roleplay.imageFailed" },
      refreshesAfter: always,
    });

  /** Sends the pending request again, whatever the composer holds by now. */
  async function retryPending(): Promise<void> {
    const { pending } = get();
    if (pending?.kind === "send") await send("");
    if (pending?.kind === "draft") await helpReply();
    if (pending?.kind === "selection") await selectReply();
    if (pending?.kind === "image") await generateImage();
  }

  /** A change that is simply tried again when it has failed. */
  async function change(work: () => Promise<void>): Promise<void> {
    const done = work().catch((failure: unknown) => {
      if (holds()) tellFailure(failure, "roleplay.saveFailed");
    });
    actUntil(done);
    await done;
  }

  async function stop(): Promise<void> {
    if (get().busy) return;
    await change(async () => {
      await parts.client().stopRoleplayMessage(chat, CALL);
      await refreshConversation();
    });
  }

  /** True once the card plays with that model. */
  async function select(modelId: string): Promise<boolean> {
    if (get().busy || isReplyRunning(get())) return false;
    let isChosen = false;
    await change(async () => {
      const answer = await parts.client().setRoleplayModel({ cardId, modelId }, CALL);
      const { card } = get();
      if (!holds() || !card) return;
      set({ card: { ...card, modelId: answer.modelId } });
      isChosen = true;
    });
    return isChosen;
  }

  const edit = (edited?: RoleplayMessage) => set({ edited });

  async function saveEdit(text: string): Promise<void> {
    const { edited, savingEdit, busy, awaitingRetry } = get();
    if (!edited || savingEdit || busy || awaitingRetry || isReplyRunning(get())) return;
    set({ savingEdit: true });
    try {
      const { id: messageId, text: expectedText, swipeRevision: expectedSwipeRevision } = edited;
      const message = await sendOrFind(
        () =>
          parts.client().editRoleplayMessage({ ...chat, messageId, expectedText, text, expectedSwipeRevision }, CALL),
        async () => {
          await refreshConversation();
          return get().messages.find((latest) => latest.id === messageId && latest.text === text);
        },
      );
      if (!holds()) return;
      replaceMessage(message);
      // By now the sheet may hold another message.
      if (get().edited === edited) set({ edited: undefined });
      tell("success", t("roleplay.messageSaved"));
      void refreshConversation();
    } catch (failure) {
      if (!holds()) return;
      tellFailure(failure, "roleplay.saveFailed");
      if (ConnectError.from(failure).code === Code.Aborted) void refreshConversation();
    } finally {
      set({ savingEdit: false });
    }
  }

  return {
    store,
    refreshConversation,
    older,
    send,
    helpReply,
    selectReply,
    generateImage,
    retryPending,
    stop,
    select,
    edit,
    saveEdit,
    /** Follows the chat while its screen is in front. */
    show() {
      isShown = true;
      void refreshConversation();
      return () => {
        isShown = false;
        clock.clearTimeout(timer);
      };
    },
  };
}
