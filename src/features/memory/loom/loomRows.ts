import type { LoomProposal, LoomTurn, LoomUsage } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { HippocampusProgress } from "../runtime";

/** What the user has just sent, until the server lists it. */
export interface PendingLoomSend {
  id: string;
  text: string;
}

export interface LoomRow {
  key: string;
  role: "user" | "assistant";
  text: string;
  turnID?: string;
  pending?: boolean;
  status?: string;
  failureReason?: string;
  /** The text of a failed turn. */
  retryText?: string;
  undone?: boolean;
  /** The turn that can be undone. */
  undoID?: string;
  proposal?: LoomProposal;
  usage?: LoomUsage;
}

const userRow = (id: string, text: string): LoomRow => ({ key: `${id}:user`, role: "user", text });

/** A sent text keeps its rows when the server's turn takes their place. */
export function buildLoomRows(turns: readonly LoomTurn[], pending?: PendingLoomSend): LoomRow[] {
  const rows = turns.flatMap((turn): LoomRow[] => {
    const hasFailed = turn.status === "failed";
    return [
      userRow(turn.id, turn.userText),
      {
        key: `${turn.id}:assistant`,
        role: "assistant",
        text: turn.assistantText,
        turnID: turn.id,
        pending: turn.status === "running",
        status: turn.status,
        failureReason: hasFailed ? turn.failureReason || "hippocampus.codingFailed" : undefined,
        retryText: hasFailed ? turn.userText : undefined,
        undone: turn.undone,
        undoID: turn.canUndo ? turn.id : undefined,
        proposal: turn.proposal,
        usage: turn.usage,
      },
    ];
  });
  if (!pending || turns.some(({ id }) => id === pending.id)) return rows;
  const reply: LoomRow = { key: `${pending.id}:assistant`, role: "assistant", text: "", pending: true };
  return [...rows, userRow(pending.id, pending.text), { ...reply, turnID: pending.id }];
}

const stages = ["understanding", "recalling", "composing", "verifying"];

export function loomStageKey(progress: HippocampusProgress | undefined, beingId: string, turnId?: string): string {
  const isThis = turnId && progress?.beingId === beingId && progress.requestId === turnId;
  return isThis && stages.includes(progress.stage) ? `hippocampus.stages.${progress.stage}` : "hippocampus.sending";
}
