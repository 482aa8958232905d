import { create } from "zustand";
import type { ReplyReplacement } from "./chatView";

/** Work in progress in chats. It continues when the user opens another screen. */
export const useChatLocks = create<{
  /** Chats whose messages are being edited, deleted or answered anew. One such change at a time in each. */
  mutating: ReadonlySet<string>;
  /** Replies that are being regenerated, by chat id. */
  replacements: Readonly<Record<string, ReplyReplacement | undefined>>;
}>()(() => ({ mutating: new Set(), replacements: {} }));

export function setMutating(chatId: string, isMutating: boolean): void {
  const mutating = new Set(useChatLocks.getState().mutating);
  if (isMutating) mutating.add(chatId);
  else mutating.delete(chatId);
  useChatLocks.setState({ mutating });
}

export const replaceReply = (chatId: string, replacement: ReplyReplacement | null): void =>
  useChatLocks.setState(({ replacements }) => ({
    replacements: { ...replacements, [chatId]: replacement ?? undefined },
  }));

/**
 * Request ids of messages whose text and files are still being saved on this device, and of those that the user has
 * stopped in the meantime.
 */
export const preparingSends = new Set<string>();
export const cancelledSends = new Set<string>();
