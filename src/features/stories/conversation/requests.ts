import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import type { CompanionClient } from "@/core/rpc/client";
import type { RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { ContentModerationError } from "@/core/rpc/moderation";
import type { ChatCopy } from "./chatCopy";
import { followDraft } from "./draft";
import {
  isNewLine,
  isUnconfirmed,
  type RoleplayPending,
  type RoleplayPendingDraft,
  type RoleplayPendingImage,
  type RoleplayPendingSelection,
  type RoleplayPendingSend,
} from "./pending";
import {
  CALL,
  hasLineInDoubt,
  isHeldUp,
  isReplyRunning,
  type ConversationState,
  type SentLine,
  type Story,
} from "./story";

/** What a request does on its way to the server and back. */
interface Steps<Request extends RoleplayPending> {
  kind: Request["kind"];
  /** What is pending is what the user asks for, or has to be settled before. */
  isAgain(kept: Request): boolean;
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

/** The chat shows that the server has done what was asked, though nobody said so. */
function isSettled({ pending, messages, imageRunning }: ConversationState): boolean {
  if (pending?.kind !== "image" && pending?.kind !== "selection") return false;
  const message = messages.find(({ id }) => id === pending.messageId);
  if (pending.kind === "selection") return message?.swipeIndex === pending.swipeIndex;
  const { before } = pending;
  return (imageRunning && !before.imageRunning) || (message?.images.length ?? 0) > before.imageCount;
}

const always = () => true;
const whenOutdated = (code: Code) => code === Code.Aborted;

/** All that makes the server write or paint. What may or may not have arrived stays pending, to be sent again unchanged. */
export function createRequests(story: Story, copy: Pick<ChatCopy, "refreshConversation" | "replaceMessage">) {
  const { chat, get, set, line, holds, tellFailure } = story;
  /** Breaks off the call that carries a line. */
  let sending: AbortController | undefined;

  const sentLine = ({ pending }: ConversationState) =>
    pending?.kind === "send" && isNewLine(pending) ? pending : undefined;
  story.store.subscribe((state, before) => {
    const line = sentLine(state);
    if (line !== sentLine(before)) story.keepSent(line && { id: line.id, text: line.text });
  });

  /** Goes on with a line that was on its way when the app ended. */
  function resume({ id, text }: SentLine): void {
    if (get().pending) return;
    set({ pending: { kind: "send", id, text, retry: "", regenerate: 0n }, awaitingRetry: true });
    void copy.refreshConversation();
  }

  const settled = { pending: undefined, awaitingRetry: false };
  const isReady = () => get().initialReady && !isReplyRunning(get());

  /** What was typed behind the sent text stays, and so does a line that has become another. */
  function clearLine(text: string): void {
    const written = line.read();
    if (text && written.startsWith(text)) line.write(written.slice(text.length).trimStart());
  }

  /** True once the server has it, before the chat is read again. */
  async function request<Request extends RoleplayPending>(steps: Steps<Request>): Promise<boolean> {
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

    let refresh: Promise<boolean> | undefined;
    const call = new AbortController();
    const carryOut = async (): Promise<boolean> => {
      set({ pending: asked, awaitingRetry: kept !== undefined });
      try {
        const answer = await steps.call(story.client(), asked, { signal: call.signal, ...CALL });
        if (!holds()) return false;
        // A refresh has found it on the server meanwhile, here as below.
        if (get().pending !== asked) return true;
        set(settled);
        steps.onTaken?.(asked, answer);
        refresh = copy.refreshConversation();
        return true;
      } catch (failure) {
        if (!holds()) return false;
        if (get().pending !== asked) return true;
        if (isUnconfirmed(failure)) {
          set({ awaitingRetry: true });
          // It often has arrived: then the chat itself tells.
          void copy.refreshConversation().then(() => {
            if (holds() && get().pending === asked) tellFailure(failure, steps.failure.kept);
          });
        } else {
          tellFailure(failure, steps.failure.dropped);
          if (kept) refuseAgain(asked);
          else set(settled);
          if (!kept && steps.refreshesAfter(ConnectError.from(failure).code)) void copy.refreshConversation();
        }
        return false;
      }
    };
    if (steps.kind === "send") sending = call;
    const carriedOut = carryOut().finally(() => {
      if (sending === call) sending = undefined;
    });
    story.busyUntil(carriedOut.then(() => refresh));
    return carriedOut;
  }

  /** The refusal of a later try says nothing about the earlier ones: whether the line was said, the chat tells. */
  function refuseAgain(asked: RoleplayPending): void {
    const mayBeSaid = asked.kind === "send" && isNewLine(asked);
    set(mayBeSaid ? { pending: asked, awaitingRetry: true } : settled);
    void copy.refreshConversation().then((isRead) => {
      if (isRead && get().pending === asked) set(settled);
    });
  }

  /** The user has written something else by now: the earlier line gives way, unless the chat shows that it was said. */
  async function takeBack(line: RoleplayPendingSend): Promise<boolean> {
    const isRead = await copy.refreshConversation();
    if (get().pending !== line) return false;
    if (isRead) set(settled);
    else story.tell("error", get().loadError || t("roleplay.sendFailed"));
    return isRead;
  }

  /** Looks in the chat, which has just been read, for what became of the pending request. */
  async function settle(isCurrent: () => boolean): Promise<void> {
    if (isSettled(get())) set(settled);
    const { pending, messages } = get();
    if (pending?.kind === "draft") return followDraft(story, pending.requestId, isCurrent);
    if (pending?.kind !== "send" || !isNewLine(pending)) return;
    if (!messages.some(({ requestId }) => requestId === pending.id)) return;
    set(settled);
    // While the call still waits, whoever began it clears the line.
    if (sending) sending.abort();
    else clearLine(pending.text);
  }

  /**
   * Another try of a failed exchange, another version of a reply, or else the user's line. True when the server has the
   * given text, which whoever gave it then takes out of the composer.
   */
  async function send(text: string, retryRequestId = "", regenerateMessage?: RoleplayMessage): Promise<boolean> {
    const isLine = !retryRequestId && !regenerateMessage;
    const doubted = hasLineInDoubt(get()) ? (get().pending as RoleplayPendingSend) : undefined;
    if (doubted && isLine && text && text !== doubted.text && !(await takeBack(doubted))) return false;
    const { pending } = get();
    const isAgain = (kept: RoleplayPendingSend) =>
      isNewLine(kept) ||
      (isLine ? !text : kept.retry === retryRequestId && kept.regenerate === (regenerateMessage?.id ?? 0n));
    const earlier = pending?.kind === "send" && isAgain(pending) ? pending : undefined;
    const isTaken = await request<RoleplayPendingSend>({
      kind: "send",
      isAgain,
      create() {
        if (!isReady() || (isLine && !text.trim())) return undefined;
        const revised = regenerateMessage ?? (retryRequestId ? get().messages.at(-1) : undefined);
        return {
          kind: "send",
          id: story.newId(),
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
    if (!earlier) return isTaken;
    if (isTaken) clearLine(earlier.text);
    return false;
  }

  /** Lets the server write the user's line, from what is there of it. */
  async function helpReply(): Promise<boolean> {
    const { pending } = get();
    if (pending?.kind === "draft" && pending.accepted) return false;
    return request<RoleplayPendingDraft>({
      kind: "draft",
      isAgain: always,
      create: () =>
        isReady() ? { kind: "draft", requestId: story.newId(), prefix: line.read(), accepted: false } : undefined,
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
    return request<RoleplayPendingSelection>({
      kind: "selection",
      isAgain: (kept) => !message || (kept.messageId === message.id && kept.swipeIndex === swipeIndex),
      create: () =>
        message && swipeIndex !== undefined
          ? {
              kind: "selection",
              messageId: message.id,
              swipeIndex,
              expectedSwipeRevision: message.swipeRevision,
            }
          : undefined,
      call: (client, { kind: _, ...selection }, options) =>
        client.selectRoleplayReply({ ...chat, ...selection }, options),
      onTaken: (_, answer) => copy.replaceMessage(answer as RoleplayMessage),
      failure: { kept: "roleplay.saveFailed", dropped: "roleplay.saveFailed" },
      refreshesAfter: whenOutdated,
    });
  }

  const generateImage = (message?: RoleplayMessage) =>
    request<RoleplayPendingImage>({
      kind: "image",
      isAgain: (kept) => !message || kept.messageId === message.id,
      create: () =>
        message && isReady()
          ? {
              kind: "image",
              requestId: story.newId(),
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

  return { settle, resume, send, helpReply, selectReply, generateImage, retryPending };
}
