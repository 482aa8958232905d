import type { ViewportPositionReport } from "@/conversation/viewport";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { systemClock } from "@/platform/clock";
import { serverClient } from "@/session/server/connection";
import { session } from "@/session/state";

/** The bubbles of one reply are one response, named by the first of them. */
const responseIdOf = (messageId: string) => `message:${messageId.split(":reply:")[0]}`;

type SeenInput = {
  rows: readonly PhoneModeMessage[];
  report: ViewportPositionReport;
  murmur?: { stateId: string; isVisible: boolean };
};

/** Ids of the being's responses that are visible on screen. */
export function responsesOnScreen({ rows, report, murmur }: SeenInput): string[] {
  const visible = new Set(report.visibleKeys);
  const shown = rows.filter((row) => row.role === "assistant" && visible.has(row.id));
  const ids = new Set(shown.map(({ id }) => responseIdOf(id)));
  if (murmur?.isVisible) ids.add(`state:${murmur.stateId}`);
  return [...ids];
}

type Span = { top: number; height: number };

/** Whether a part of the list's last row is visible. Only the list's own margin follows that row. */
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

/** Collects what comes into view during this time, because fast scrolling shows new messages with every frame. */
const REPORT_PAUSE_MS = 300;

/**
 * Tells the server which responses the user has seen, each only once. Responses that come into view soon after are sent
 * with the next call. `displayed` collects all of them.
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
        // After a failure they are reported again when the screen is next checked.
        for (const id of seen) reported.delete(id);
      }
      await new Promise<void>((resolve) => systemClock.setTimeout(resolve, REPORT_PAUSE_MS));
    }
    isCalling = false;
  };
}
