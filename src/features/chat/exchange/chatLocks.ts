import { create } from "zustand";

/** Chats whose messages are being edited, deleted or answered anew. One such change at a time in each. */
export const useChatLocks = create<{ mutating: ReadonlySet<string> }>()(() => ({ mutating: new Set() }));

export function setMutating(chatId: string, isMutating: boolean): void {
  const mutating = new Set(useChatLocks.getState().mutating);
  if (isMutating) mutating.add(chatId);
  else mutating.delete(chatId);
  useChatLocks.setState({ mutating });
}

/** Sends whose text and files are still being saved on this device, and those the user has stopped meanwhile. */
export const preparingSends = new Set<string>();
export const cancelledSends = new Set<string>();
