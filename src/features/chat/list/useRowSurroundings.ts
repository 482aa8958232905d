/*
 * Builds the object of props that chat rows share and keeps its identity until a value in it
 * changes. The incoming callbacks are kept in a ref, wrappers made once read that ref when they
 * are called, and two further memos combine them with the being's fields, the time zone and the
 * skin.
 */
import { useLayoutEffect, useMemo, useRef } from "react";
import type { ChatMessage } from "@/data/projections/chatMessage";
import type { ChatRowSurroundings } from "./CanonicalChatRow";

type Inputs = Omit<ChatRowSurroundings, "onDeleteMessage" | "onRegenerateMessage"> & {
  deleteMessage: (id: string) => Promise<boolean>;
  regenerateMessage: (id: string) => Promise<boolean>;
};

/**
 * What all rows share. The handlers keep their identity and call the latest version, so that rows aren't redrawn for
 * them.
 */
export function useRowSurroundings(inputs: Inputs): ChatRowSurroundings {
  const { assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol } = inputs;
  const { activeUserTimeZone, chatBubbleSkin } = inputs;
  const latest = useRef(inputs);
  useLayoutEffect(() => {
    // Without a dependency list this runs after each commit, so a handler called from an event
    // uses the callbacks of the last committed render. A render that React abandons leaves the ref
    // as it was.
    latest.current = inputs;
  });
  const handlers = useMemo(
    () => ({
      onUserAvatarPress: () => latest.current.onUserAvatarPress(),
      onToggleActions: (message: ChatMessage) => latest.current.onToggleActions(message),
      onEdit: (message: ChatMessage) => latest.current.onEdit(message),
      onEditSendingMessage: (message: ChatMessage) => latest.current.onEditSendingMessage(message),
      onDeleteMessage: (id: string) => void latest.current.deleteMessage(id),
      onRegenerateMessage: (id: string) => void latest.current.regenerateMessage(id),
      onKeepsake: (id: string) => latest.current.onKeepsake(id),
    }),
    [],
  );
  const being = useMemo(
    () => ({ assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol }),
    [assistantLabel, assistantBeingId, assistantAvatarRef, assistantAvatarSymbol],
  );
  return useMemo(
    () => ({ ...handlers, ...being, activeUserTimeZone, chatBubbleSkin }),
    [handlers, being, activeUserTimeZone, chatBubbleSkin],
  );
}
