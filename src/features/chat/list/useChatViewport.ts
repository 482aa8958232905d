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

/** What a chat asks of its viewport: where to begin, where the reader is, and the way to the previous question. */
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
  /** The way to a question that isn't loaded yet: the viewport holds still until it is. */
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
      // The reader has gone elsewhere: a page that comes late must not pull them back. A report from before the search
      // can still arrive, and says nothing about it.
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

    /** The list goes away: a new skin may come. */
    release: () => uiRuntime.setInteractionLock(actionsRef, false),
  };
}
