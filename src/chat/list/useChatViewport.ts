import { useEffect, useLayoutEffect, useMemo, useRef } from "react";
import type { ChatPosition } from "@/core/storage/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { uiRuntime } from "@/presentation/seam";
import { findPreviousUserMessage, type ChatRow } from "../rows/chatRows";
import type { ViewportActions, ViewportIntent, ViewportPositionReport } from "../viewport";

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

/** A way to an earlier question that isn't loaded yet. The viewport holds still until it is. */
type Search = { operation: number; anchorMessageId: string };

/** What a chat asks of its viewport: where to begin, older pages, and the way to the previous question. */
export function useChatViewport(inputs: ChatViewportInputs) {
  const { messages, hasOlderMessages, restorePosition } = inputs;
  const latest = useRef(inputs);
  useLayoutEffect(() => {
    latest.current = inputs;
  });

  const [viewport] = useState(() => createChatViewport(() => latest.current));
  const messageIds = messages.map(({ id }) => id).join();
  useEffect(() => viewport.messagesChanged(), [viewport, messageIds, hasOlderMessages]);
  useEffect(() => () => viewport.release(), [viewport]);

  const initialIntent = useMemo(() => openingIntent(restorePosition), [restorePosition]);
  return { ...viewport, initialIntent };
}
