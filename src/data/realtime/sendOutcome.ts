/** What the server has said about a send that is still open on this device. */
export type SendReport =
  /**
   * An error message. `kept` tells whether the server has stored the user's message; undefined if the server doesn't
   * say.
   */
  | { kind: "error"; kept: boolean | undefined; code: string }
  /** The answer to the question that is asked after a reconnect. */
  | { kind: "status"; active: boolean; stored: boolean };

export interface SendOutcome {
  /** The server doesn't have the message: its text goes back to the composer. */
  returnsText: boolean;
  /** What happens to the copy of the message that the chat shows while it is being sent. */
  shownCopy: "stays" | "fails" | "goes";
  /** Whether the record of the open send, which survives a restart, can be deleted. */
  isSettled: boolean;
}

/** Refusals of the message itself: showing it as sent but failed would be wrong. */
const REFUSED = new Set(["APP-BALANCE-001", "APP-CONTENT-001"]);

/**
 * A send ends in one of four ways that race each other: its stored row arrives, an error names it, a status answer
 * names it, or a new connection asks about it. Whatever comes first, the message is on the server exactly once or
 * its text is back with the user.
 */
export function outcomeOfSend(report: SendReport): SendOutcome {
  if (report.kind === "status") {
    const isOver = !report.active || report.stored;
    return { returnsText: isOver && !report.stored, shownCopy: isOver ? "goes" : "stays", isSettled: isOver };
  }
  return {
    returnsText: report.kept === false,
    shownCopy: report.kept !== true && REFUSED.has(report.code) ? "goes" : "fails",
    isSettled: report.kept !== undefined,
  };
}
