import type { ViewportPositionReport } from "@/conversation/viewport";
import { getCompanionClient } from "@/core/rpc/client";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import { session } from "@/session/state";

/** The bubbles of one reply are one response, named by the first of them. */
export const responseIdOf = (messageId: string) => `message:${messageId.split(":reply:")[0]}`;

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

/** Tells the server, once for each response, what the user has seen. `displayed` remembers all of it. */
export function createSeenReports(beingId: string, displayed: Set<string>) {
  const reported = new Set<string>();
  return async (responseIds: readonly string[]): Promise<void> => {
    const fresh = responseIds.filter((id) => !reported.has(id));
    const { accessToken } = session();
    if (fresh.length === 0 || !accessToken) return;
    for (const id of fresh) {
      displayed.add(id);
      reported.add(id);
    }
    try {
      await getCompanionClient({ accessToken }).acknowledgePhoneResponses({ beingId, responseIds: fresh });
    } catch {
      // The next look at the screen reports them again.
      for (const id of fresh) reported.delete(id);
    }
  };
}
