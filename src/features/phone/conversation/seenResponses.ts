import type { ViewportPositionReport } from "@/conversation/viewport";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { systemClock } from "@/platform/clock";
import { serverClient } from "@/session/connection";
import { session } from "@/session/state";

/** The bubbles of one reply are one response, named by the first of them. */
const responseIdOf = (messageId: string) => `message:${messageId.split(":reply:")[0]}`;

type SeenInput = {
  rows: readonly PhoneModeMessage[];
  report: ViewportPositionReport;
  murmur?: { stateId: string; isVisible: boolean };
};

/** What of the being's stands on the screen. */
export function responsesOnScreen({ rows, report, murmur }: SeenInput): string[] {
  const visible = new Set(report.visibleKeys);
  const shown = rows.filter((row) => row.role === "assistant" && visible.has(row.id));
  const ids = new Set(shown.map(({ id }) => responseIdOf(id)));
  if (murmur?.isVisible) ids.add(`state:${murmur.stateId}`);
  return [...ids];
}

type Span = { top: number; height: number };

/** Whether a part of the list's last row, which nothing but the list's own margin follows, can be seen. */
export function isFooterPartVisible(
  { offset, height, contentHeight }: Pick<ViewportPositionReport["state"], "offset" | "height" | "contentHeight">,
  footerHeight: number,
  part: Span,
  bottomSpace: number,
): boolean {
  if (footerHeight <= 0 || height <= 0 || part.height <= 0) return false;
  const top = contentHeight - bottomSpace - footerHeight + part.top;
  return top < offset + height && top + part.height > offset;
}

/** A reader who flings through the conversation sees something new with every frame. */
const REPORT_PAUSE_MS = 300;

/**
 * Tells the server, once for each response, what the user has seen; what comes into view soon after goes with the
 * next call. `displayed` remembers all of it.
 */
export function createSeenReports(beingId: string, displayed: Set<string>) {
  const reported = new Set<string>();
  let waiting: string[] = [];
  let isCalling = false;
  return async (responseIds: readonly string[]): Promise<void> => {
    if (!session().accessToken) return;
    const fresh = responseIds.filter((id) => !reported.has(id));
    waiting.push(...fresh);
    for (const id of fresh) {
      displayed.add(id);
      reported.add(id);
    }
    if (isCalling) return;
    isCalling = true;
    while (waiting.length > 0) {
      const seen = waiting;
      waiting = [];
      try {
        await serverClient().acknowledgePhoneResponses({ beingId, responseIds: seen });
      } catch {
        // The next look at the screen reports them again.
        for (const id of seen) reported.delete(id);
      }
      await new Promise<void>((resolve) => systemClock.setTimeout(resolve, REPORT_PAUSE_MS));
    }
    isCalling = false;
  };
}
