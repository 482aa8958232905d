import { Code } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import type { RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import type { ChatCopy } from "./chatCopy";
import { settled, type Delivery } from "./delivery";
import { isNewLine, type RoleplayPendingSend } from "./pending";
import { hasLineInDoubt, isReady, type ConversationState, type SentLine, type Story } from "./story";

const sentLine = ({ pending }: ConversationState) =>
  pending?.kind === "send" && isNewLine(pending) ? pending : undefined;

/** Sends what the user says, and requests new replies. */
export function createLines(story: Story, copy: Pick<ChatCopy, "refreshConversation">, delivery: Delivery) {
  const { chat, get, set, line } = story;

  story.store.subscribe((state, before) => {
    const sent = sentLine(state);
    if (sent !== sentLine(before)) story.keepSent(sent && { id: sent.id, text: sent.text });
  });

  /** Removes the sent text from the composer. Text typed behind it stays, and so does a line that was changed. */
  function clearLine(text: string): void {
    const written = line.read();
    if (text && written.startsWith(text)) line.write(written.slice(text.length).trimStart());
  }

  /**
   * The user has written another line, while nobody knows whether the earlier one arrived. Drops the earlier one,
   * unless the refreshed chat contains it.
   */
  async function takeBack(earlier: RoleplayPendingSend): Promise<boolean> {
    const isRead = await copy.refreshConversation();
    if (get().pending !== earlier) return false;
    if (isRead) set(settled);
    else story.tell("error", get().loadError || t("roleplay.sendFailed"));
    return isRead;
  }

  return {
    /** Goes on with a line that was on its way when the app ended. */
    resume({ id, text }: SentLine): void {
      if (get().pending) return;
      set({ pending: { kind: "send", id, text, retry: "", regenerate: 0n }, awaitingRetry: true });
      void copy.refreshConversation();
    },

    /** Called after the chat was read: settles an unconfirmed line if the chat contains it. */
    settleLine(): void {
      const sent = sentLine(get());
      if (!sent || !get().messages.some(({ requestId }) => requestId === sent.id)) return;
      set(settled);
      // If its call is still running, the caller of `send` clears the composer.
      if (!delivery.abortSend()) clearLine(sent.text);
    },

    /**
     * Retries a failed exchange, requests another version of a reply, or sends the user's line. Resolves with true when
     * the server has the given text, so that the caller can remove it from the composer.
     */
    async send(text: string, retryRequestId = "", regenerateMessage?: RoleplayMessage): Promise<boolean> {
      const isLine = !retryRequestId && !regenerateMessage;
      const doubted = hasLineInDoubt(get()) ? (get().pending as RoleplayPendingSend) : undefined;
      if (doubted && isLine && text && text !== doubted.text && !(await takeBack(doubted))) return false;
      const { pending } = get();
      const isAgain = (kept: RoleplayPendingSend) =>
        isNewLine(kept) ||
        (isLine ? !text : kept.retry === retryRequestId && kept.regenerate === (regenerateMessage?.id ?? 0n));
      const earlier = pending?.kind === "send" && isAgain(pending) ? pending : undefined;
      const isTaken = await delivery.deliver<RoleplayPendingSend>({
        kind: "send",
        isAgain,
        create() {
          if (!isReady(get()) || (isLine && !text.trim())) return undefined;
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
        refreshesAfter: (code) => code === Code.Aborted,
      });
      if (!earlier) return isTaken;
      if (isTaken) clearLine(earlier.text);
      return false;
    },
  };
}
