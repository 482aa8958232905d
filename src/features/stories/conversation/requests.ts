/*
 * Offers the user's requests to the server as descriptions that `deliver` carries out. The pending
 * request lives in the story's store, where `deliver` puts it before the call. After a read of the
 * chat, `settle` compares that request with what the chat now shows. A draft stays pending after
 * its acceptance, and `settle` follows it from there.
 */
import { Code } from "@connectrpc/connect";
import type { RoleplayMessage } from "@/core/rpc/gen/companion/v1/roleplay_pb";
import type { ChatCopy } from "./chatCopy";
import { createDelivery, settled } from "./delivery";
import { followDraft } from "./draft";
import { createLines } from "./lines";
import type { RoleplayPendingDraft, RoleplayPendingImage, RoleplayPendingSelection } from "./pending";
import { isReady, isReplyRunning, type ConversationState, type Story } from "./story";

/** Whether the chat shows that the request was carried out, even though its answer got lost. */
function isSettled({ pending, messages, imageRunning }: ConversationState): boolean {
  if (pending?.kind !== "image" && pending?.kind !== "selection") return false;
  // If the message is missing, a selection stays unsettled, and a picture can only be settled by
  // `imageRunning`.
  const message = messages.find(({ id }) => id === pending.messageId);
  if (pending.kind === "selection") return message?.swipeIndex === pending.swipeIndex;
  const { before } = pending;
  // With two pictures before the request, a third one settles it. So does a picture that is being
  // made now, if none was before.
  return (imageRunning && !before.imageRunning) || (message?.images.length ?? 0) > before.imageCount;
}

const always = () => true;

/** All that makes the server write or paint, one request at a time. */
export function createRequests(story: Story, copy: Pick<ChatCopy, "refreshConversation" | "replaceMessage">) {
  const { chat, get, set, line } = story;
  const delivery = createDelivery(story, copy);
  const { deliver } = delivery;
  // Both share one `delivery`, because `settleLine` has to abort the very call that a running
  // `send` or retry waits for.
  const { resume, send, settleLine } = createLines(story, copy, delivery);

  /** Called after the chat was read: checks what has become of the pending request. */
  async function settle(isCurrent: () => boolean): Promise<void> {
    if (isSettled(get())) set(settled);
    settleLine();
    // Read again, because the two steps above may have cleared the pending request.
    const { pending } = get();
    if (pending?.kind === "draft") await followDraft(story, pending.requestId, isCurrent);
  }

  /** Lets the server write the user's line, beginning with the text in the composer. */
  async function helpReply(): Promise<boolean> {
    const { pending } = get();
    // An accepted draft is already being followed, so asking again must not start a second one.
    if (pending?.kind === "draft" && pending.accepted) return false;
    return deliver<RoleplayPendingDraft>({
      kind: "draft",
      isAgain: always,
      // The prefix is fixed here. A retry reuses the kept request, so later typing doesn't change
      // what is sent.
      create: () =>
        isReady(get()) ? { kind: "draft", requestId: story.newId(), prefix: line.read(), accepted: false } : undefined,
      text: ({ prefix }) => prefix,
      call: (client, { requestId, prefix }, options) =>
        client.generateRoleplayDraft({ ...chat, requestId, prefix }, options),
      // `deliver` has just cleared the pending request. It is put back as accepted before the chat
      // is read again, so that `settle` finds it and polls the draft.
      onTaken: (asked) => set({ pending: { ...asked, accepted: true }, draftRunning: true }),
      failure: { kept: "roleplay.draftDeliveryUnknown", dropped: "roleplay.draftFailed" },
      refreshesAfter: always,
    });
  }

  // Chooses which version of a reply the chat shows. Without arguments it can only repeat a kept
  // selection, since `create` then returns undefined.
  async function selectReply(message?: RoleplayMessage, swipeIndex?: number): Promise<boolean> {
    if (isReplyRunning(get())) return false;
    return deliver<RoleplayPendingSelection>({
      kind: "selection",
      // A kept selection is repeated only for the same message and version; another choice doesn't
      // count as a retry.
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
      // Shows the chosen version at once, without waiting for the refresh that follows.
      onTaken: (_, answer) => copy.replaceMessage(answer as RoleplayMessage),
      failure: { kept: "roleplay.saveFailed", dropped: "roleplay.saveFailed" },
      refreshesAfter: (code) => code === Code.Aborted,
    });
  }

  // Asks for a picture for a message; without one, it can only repeat the kept request.
  const generateImage = (message?: RoleplayMessage) =>
    deliver<RoleplayPendingImage>({
      kind: "image",
      isAgain: (kept) => !message || kept.messageId === message.id,
      // `before` records the pictures at the time of the request, and `isSettled` later measures
      // the chat against it. A retry keeps the first record, so a picture from an earlier try
      // still counts.
      create: () =>
        message && isReady(get())
          ? {
              kind: "image",
              requestId: story.newId(),
              messageId: message.id,
              expectedSwipeRevision: message.swipeRevision,
              before: { imageCount: message.images.length, imageRunning: get().imageRunning },
            }
          : undefined,
      // `kind` and `before` serve only this side and are left out of what is sent.
      call: (client, { kind: _, before: __, ...image }, options) =>
        client.generateRoleplayImage({ ...chat, ...image }, options),
      failure: { kept: "roleplay.imageDeliveryUnknown", dropped: "roleplay.imageFailed" },
      refreshesAfter: always,
    });

  /** Sends the pending request again, whatever the composer holds by now. */
  async function retryPending(): Promise<void> {
    // Taken once, so that a request which changes the state while it runs can't lead into a second
    // branch.
    const { pending } = get();
    // The empty text makes `isAgain` accept whichever send is kept, including a retried exchange
    // or a new version of a reply.
    if (pending?.kind === "send") await send("");
    if (pending?.kind === "draft") await helpReply();
    if (pending?.kind === "selection") await selectReply();
    if (pending?.kind === "image") await generateImage();
  }

  return { settle, resume, send, helpReply, selectReply, generateImage, retryPending };
}
