import { useEffect, useState } from "react";
import { systemClock } from "@/platform/clock";
import type { ReplyOutline } from "./chatView";

/** How long a reply may take to go on, or to be stored, after its connection was lost. */
const PATIENCE_MS = 2_000;

/**
 * Keeps the streaming reply visible while the connection is lost. A new connection knows nothing of the reply until its
 * next piece arrives, and without its row the list would jump.
 */
export function useSteadyReply(
  stream: ReplyOutline | undefined,
  isOver: (reply: ReplyOutline) => boolean,
): ReplyOutline | undefined {
  const [last, setLast] = useState(stream);
  const isExpected = last && (!last.done || last.hasText);
  const reply = stream ?? (isExpected && !isOver(last) ? last : undefined);
  if (reply !== last) setLast(reply);
  const isWaiting = !stream && reply !== undefined;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = systemClock.setTimeout(() => setLast(undefined), PATIENCE_MS);
    return () => systemClock.clearTimeout(timer);
  }, [isWaiting]);
  return reply;
}
