/*
 * Builds the object that chat rows share: display values plus handlers. The handlers are created
 * once per router and reach the newest inputs through a ref, so a new callback from the caller
 * doesn't alter the result. Only a changed display value or router yields a new object.
 */
import { useRouter, type Href } from "expo-router";
import { useLayoutEffect, useMemo, useRef } from "react";
import type { ChatMessage } from "@/data/projections/chatMessage";
import type { ChatRowSurroundings } from "./CanonicalChatRow";

/**
 * Deleting and regenerating arrive as functions that return promises; the handlers made from them
 * drop the result.
 */
type Inputs = Omit<ChatRowSurroundings, "onAssistantPress" | "onDeleteMessage" | "onRegenerateMessage"> & {
  deleteMessage: (id: string) => Promise<boolean>;
  regenerateMessage: (id: string) => Promise<boolean>;
};

/** The handlers among them never change, whatever they do by now: no row is drawn anew for them. */
export function useRowSurroundings(inputs: Inputs): ChatRowSurroundings {
  const { assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol } = inputs;
  const { accessToken, activeUserTimeZone, chatBubbleSkin } = inputs;
  const router = useRouter();
  const latest = useRef(inputs);
  // Has no dependency list on purpose: the ref must follow every render, or a handler would call a
  // callback from an earlier one.
  useLayoutEffect(() => {
    latest.current = inputs;
  });
  const handlers = useMemo(
    () => ({
      onAssistantPress() {
        const beingId = latest.current.assistantBeingId;
        router.push({ pathname: "/beings/[beingId]", params: { beingId } } as unknown as Href);
      },
      onUserAvatarPress: () => latest.current.onUserAvatarPress(),
      onToggleActions: (message: ChatMessage) => latest.current.onToggleActions(message),
      onEdit: (message: ChatMessage) => latest.current.onEdit(message),
      onEditSendingMessage: (message: ChatMessage) => latest.current.onEditSendingMessage(message),
      onDeleteMessage: (id: string) => void latest.current.deleteMessage(id),
      onRegenerateMessage: (id: string) => void latest.current.regenerateMessage(id),
    }),
    [router],
  );
  // The four values about the being form one memoized group, so the final memo has a single
  // dependency for them.
  const being = useMemo(
    () => ({ assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol }),
    [assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol],
  );
  return useMemo(
    () => ({ ...handlers, ...being, accessToken, activeUserTimeZone, chatBubbleSkin }),
    [handlers, being, accessToken, activeUserTimeZone, chatBubbleSkin],
  );
}
