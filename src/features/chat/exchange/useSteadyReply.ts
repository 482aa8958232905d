import { useEffect, useState } from "react";
import { systemClock } from "@/platform/clock";
import type { ReplyOutline } from "./chatView";

/** How long a reply may take to go on, or to be stored, after its connection was lost. */
const PATIENCE_MS = 2_000;

/**
 * The reply that streams in. A new connection knows of none before its next piece; until then the words that have come
 * stay where they are, or every lost connection would make the list jump.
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
