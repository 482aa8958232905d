/*
 * Stops a reply, chooses the card's model and saves an edited message, each by a call to the
 * server whose result goes into the story's store. Stopping and choosing go through `change`,
 * which marks the story as busy. Saving an edit has its own flag, `savingEdit`, and keeps the text
 * in `unsavedEdit` when it fails.
 */
import { Code, ConnectError } from "@connectrpc/connect";
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import type { RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import { sendOrFind } from "@/core/rpc/once";
import type { ChatCopy } from "./chatCopy";
import { CALL, isHeldUp, isReplyRunning, type Story } from "./story";

/** Changes that are simply tried again when they have failed. */
export function createChanges(story: Story, copy: Pick<ChatCopy, "refreshConversation" | "replaceMessage">) {
  const { cardId, chat, get, set, holds, tellFailure } = story;

  // The failure is caught before the promise is shared, so neither `busyUntil` nor the caller sees
  // a rejection. A caller that must know about success sets a flag at the end of `work`, as
  // `select` does.
  async function change(work: () => Promise<void>): Promise<void> {
    const done = work().catch((failure: unknown) => {
      if (holds()) tellFailure(failure, "roleplay.saveFailed");
    });
    story.busyUntil(done);
    await done;
  }

  return {
    async stop(): Promise<void> {
      if (get().busy) return;
      await change(async () => {
        await story.client().stopRoleplayMessage(chat, CALL);
        await copy.refreshConversation();
      });
    },

    /** True once the card plays with that model. */
    async select(modelId: string): Promise<boolean> {
      if (get().busy || isReplyRunning(get())) return false;
      let isChosen = false;
      await change(async () => {
        const answer = await story.client().setRoleplayModel({ cardId, modelId }, CALL);
        // Read after the answer, so that changes made to the card during the call aren't
        // overwritten.
        const { card } = get();
        if (!holds() || !card) return;
        set({ card: { ...card, modelId: answer.modelId } });
        isChosen = true;
      });
      return isChosen;
    },

    edit: (edited?: RoleplayMessage) => set({ edited }),

    async saveEdit(text: string): Promise<void> {
      const { edited, savingEdit, busy } = get();
      if (!edited || savingEdit || busy || isHeldUp(get()) || isReplyRunning(get())) return;
      set({ savingEdit: true, unsavedEdit: undefined });
      try {
        // The text and revision of the message as it was opened for editing, and not of the latest
        // copy.
        const { id: messageId, text: expectedText, swipeRevision: expectedSwipeRevision } = edited;
        const request = { ...chat, messageId, expectedText, text, expectedSwipeRevision };
        // The second function looks for the edit in the chat itself: the same message, already
        // with the new text.
        const message = await sendOrFind(
          () => story.client().editRoleplayMessage(request, CALL),
          async () => {
            await copy.refreshConversation();
            return get().messages.find((latest) => latest.id === messageId && latest.text === text);
          },
        );
        if (!holds()) return;
        // Has to come before the refresh below. It raises the copy's version, so a read that began
        // earlier drops its result, and the new refresh doesn't queue behind it.
        copy.replaceMessage(message);
        // By now the sheet may hold another message.
        if (get().edited === edited) set({ edited: undefined });
        story.tell("success", t("roleplay.messageSaved"));
        void copy.refreshConversation();
      } catch (failure) {
        if (!holds()) return;
        // Also needed if the user has closed the sheet or left the chat in the meantime.
        set({ unsavedEdit: { messageId: edited.id, text } });
        story.tellAnywhere("error", companionRPCErrorMessage(failure, "roleplay.saveFailed"));
        if (ConnectError.from(failure).code === Code.Aborted) void copy.refreshConversation();
      } finally {
        // Runs after the early returns too. Otherwise no further edit could be saved.
        set({ savingEdit: false });
      }
    },
  };
}
