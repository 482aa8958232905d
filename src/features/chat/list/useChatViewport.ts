import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import { findPreviousUserMessage, type ChatRow } from "@/conversation/rows/chatRows";
import type { ViewportActions, ViewportIntent, ViewportPositionReport } from "@/conversation/viewport";
import type { ChatPosition } from "@/data/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { uiRuntime } from "@/slots/seam";

export type ChatViewportInputs = {
  rows: ChatRow[];
  messages: ChatMessage[];
  typing: boolean;
  hasOlderMessages: boolean;
  loadOlderMessages: () => void;
  /** Where to open the chat; at its latest message by default. */
  restorePosition?: ChatPosition;
  onPositionChange: (position: ChatPosition) => void;
};

/**
 * Controls the chat's viewport: where it opens, which position is remembered, and how to go to the previous question.
 */
export function useChatViewport(inputs: ChatViewportInputs) {
  const { messages, hasOlderMessages, restorePosition } = inputs;
  const latest = useRef(inputs);
  useLayoutEffect(() => {
    latest.current = inputs;
  });

  const [navigation] = useState(() => createChatNavigation(() => latest.current));
  useEffect(() => navigation.messagesChanged(), [navigation, messages, hasOlderMessages]);
  useEffect(() => navigation.release, [navigation]);

  const initialIntent = useMemo(() => openingIntent(restorePosition), [restorePosition]);
  return { ...navigation, initialIntent };
}

function openingIntent(position?: ChatPosition): ViewportIntent {
  if (position?.kind !== "anchor") return { kind: "latest" };
  return { kind: "message", key: position.messageId, alignment: 0.5, within: position.offsetWithinMessage };
}

export function createChatNavigation(read: () => ChatViewportInputs) {
  const actionsRef: { current: ViewportActions | null } = { current: null };
  let visibleIds: string[] = [];
  /** The running search for a question that isn't loaded yet. The viewport holds still until it is found. */
  let search: { operation: number; begunAt: number; anchorMessageId: string } | undefined;

  const keyOf = (messageId: string) => read().rows.find(({ message }) => message?.id === messageId)?.key;

  return {
    actionsRef,

    onPosition(report: ViewportPositionReport): void {
      const { state, visibleKeys, anchor } = report;
      const { rows, messages, onPositionChange } = read();
      uiRuntime.setInteractionLock(actionsRef, state.phase !== "idle");
      const visible = new Set(visibleKeys);
      visibleIds = rows.flatMap(({ key, message }) => (message && visible.has(key) ? message.id : []));
      // The user has scrolled since the search began: a page that loads late must not pull them back. A report about an
      // earlier movement doesn't end the search.
      if (search && (state.operation > search.operation || state.gestureAt > search.begunAt)) search = undefined;

      if (!state.initialized && !state.interacted) return;
      if (state.intent.kind === "message" && !state.exact) return;
      if (state.intent.kind === "latest") return onPositionChange({ kind: "latest" });
      const message = anchor && rows.find(({ key }) => key === anchor.key)?.message;
      if (!message || message.delivery_status === "sending") return;
      onPositionChange({
        kind: "anchor",
        messageId: message.id,
        newestMessageId: messages.at(-1)?.id ?? message.id,
        offsetY: Math.max(0, state.contentHeight - state.height - state.offset),
        offsetWithinMessage: anchor.within,
      });
    },

    navigatePrevious(): void {
      const actions = actionsRef.current;
      if (!actions) return;
      const { messages, typing, hasOlderMessages, loadOlderMessages } = read();
      search = undefined;
      const found = findPreviousUserMessage(messages, visibleIds, typing);
      const key = found && keyOf(found.targetMessageId);
      if (key) return actions.seek(key);
      if (!found || !hasOlderMessages) return actions.browseEarlier();
      search = { operation: actions.hold(), begunAt: Date.now(), anchorMessageId: found.anchorMessageId };
      loadOlderMessages();
    },

    messagesChanged(): void {
      const actions = actionsRef.current;
      if (!search || !actions) return;
      const { operation, anchorMessageId } = search;
      const { messages, hasOlderMessages, loadOlderMessages } = read();
      const found = findPreviousUserMessage(messages, [anchorMessageId], false);
      const key = found && keyOf(found.targetMessageId);
      if (!key && found && hasOlderMessages) return loadOlderMessages();
      search = undefined;
      if (key) actions.resolve(operation, key);
      else actions.browseEarlier(operation);
    },

    /** Called when the list unmounts. Without the lock, a new skin may be applied. */
    release: () => uiRuntime.setInteractionLock(actionsRef, false),
  };
}
