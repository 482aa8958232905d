import { Code, ConnectError } from "@connectrpc/connect";

/** After these, nobody knows whether the server has the request. */
const ROLEPLAY_RETRY_CODES: ReadonlySet<Code> = new Set([
  Code.Unavailable,
  Code.Unknown,
  Code.DeadlineExceeded,
  Code.Canceled,
  Code.Internal,
]);

/**
 * Whether a failed request is kept, to be sent again unchanged. This includes "unauthenticated": the session was
 * refused, but an earlier try of the request may have arrived. It is repeated with the renewed session.
 */
export function isUnconfirmed(failure: unknown): boolean {
  const { code } = ConnectError.from(failure);
  return ROLEPLAY_RETRY_CODES.has(code) || code === Code.Unauthenticated;
}

/** A line of the user, another try of a failed exchange, or another version of a reply. */
export interface RoleplayPendingSend {
  kind: "send";
  id: string;
  text: string;
  /** The request of the exchange that is tried again; empty for none. */
  retry: string;
  /** The message that gets another version; 0 for none. */
  regenerate: bigint;
  revision?: bigint;
}

export interface RoleplayPendingDraft {
  kind: "draft";
  requestId: string;
  /** What the user had begun to write. */
  prefix: string;
  /** The server is known to have the request. */
  accepted: boolean;
  /** What the last poll put into the composer. */
  written?: string;
}

export interface RoleplayPendingSelection {
  kind: "selection";
  messageId: bigint;
  swipeIndex: number;
  expectedSwipeRevision: bigint;
}

export interface RoleplayPendingImage {
  kind: "image";
  requestId: string;
  messageId: bigint;
  expectedSwipeRevision: bigint;
  /** The state before the request. Any additional picture is the requested one. */
  before: { imageCount: number; imageRunning: boolean };
}

/** The user's request that the server hasn't confirmed yet. There is at most one. */
export type RoleplayPending =
  RoleplayPendingSend | RoleplayPendingDraft | RoleplayPendingSelection | RoleplayPendingImage;

export const isNewLine = ({ retry, regenerate }: RoleplayPendingSend) => !retry && !regenerate;
