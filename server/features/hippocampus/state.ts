import { Code } from "@connectrpc/connect";
import type {
  HippocampusEntrySchema,
  LoomProposalSchema,
  PersonalityAssessmentSchema,
  QuestionnaireResultSchema,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal, type Fields } from "../../feature";
import { requireBeing } from "../beings";
import { settingsFor } from "../clientSettings";
import { questionnaires } from "./questionnaires";

type Entry = Required<Pick<Fields<typeof HippocampusEntrySchema>, "id" | "kind" | "content" | "source">>;
export type Proposal = Fields<typeof LoomProposalSchema>;
export type Assessment = Fields<typeof PersonalityAssessmentSchema> & { id: string; persona: string };
export type Run = Fields<typeof QuestionnaireResultSchema> & { id: string; persona: string };

export interface Turn {
  id: string;
  userText: string;
  assistantText: string;
  status: "running" | "failed" | "answered" | "pending" | "applied" | "cancelled";
  failureReason?: string;
  undone?: boolean;
  proposal?: Proposal;
  /** The memory that the proposal changes or has made. */
  memoryId?: string;
  /** The version that the proposal was made for, or that it has led to. */
  version: number;
  charged?: bigint;
}

interface Mind {
  /** Rises with each change, so that a proposal made before a change can be recognized as outdated. */
  version: number;
  entries: Entry[];
  turns: Turn[];
  assessment?: Assessment;
  runs: Run[];
}

/** Resonance per million tokens. */
export const prices = { assessmentInputPrice: "12", assessmentOutputPrice: "36" };

const minds = keptWith((_account: Account) => new Map<string, Mind>());

export function mindOf(account: Account, beingId: string): Mind {
  requireBeing(account, beingId);
  const all = minds(account);
  if (!all.has(beingId)) all.set(beingId, { version: 1, entries: [], turns: [], runs: [] });
  return all.get(beingId)!;
}

export function requireEntry(account: Account, beingId: string, id: string): Entry {
  const entry = mindOf(account, beingId).entries.find((known) => known.id === id);
  if (!entry) throw refusal("hippocampus.entryNotFound", Code.NotFound);
  return entry;
}

/** How long each stage of the server's thinking takes, in milliseconds. */
export const thinking = keptWith((_server: Companion) => ({ stage: 700 }));

export const personaOf = (account: Account, beingId: string) => requireBeing(account, beingId).custom_instruction ?? "";

/** The being's model and persona. Results store them, to tell later whether the being has changed. */
export const snapshotOf = (account: Account, beingId: string) =>
  `${requireBeing(account, beingId).model_id} ${personaOf(account, beingId)}`;

/** Whether nothing has changed since that the turn's proposal depends on. */
export const isFresh = (account: Account, beingId: string, { version, proposal, status }: Turn) =>
  version === mindOf(account, beingId).version &&
  (!proposal?.instructionChanged ||
    personaOf(account, beingId) === (status === "applied" ? proposal.afterInstruction : proposal.beforeInstruction));

const shownTurn = (account: Account, beingId: string, turn: Turn) => {
  const { id, userText, assistantText, status, failureReason, undone = false, proposal, charged } = turn;
  const fresh = isFresh(account, beingId, turn);
  return {
    ...{ id, userText, assistantText, status, failureReason, undone },
    canUndo: status === "applied" && !undone && fresh,
    proposal: proposal && status === "pending" ? { ...proposal, canConfirm: fresh } : undefined,
    usage: charged === undefined ? undefined : { states: ["succeeded"], charged, assetCode: "RESONANCE" },
  };
};

export function stateOf(account: Account, beingId: string) {
  const { version, entries, turns, assessment, runs } = mindOf(account, beingId);
  const now = snapshotOf(account, beingId);
  const isCurrent = ({ persona }: { persona: string }) => persona === now;
  return {
    version: String(version),
    entries,
    turns: turns.map((turn) => shownTurn(account, beingId, turn)),
    requiredRevision: BigInt(account.ledger.revision),
    questionnaires: questionnaires(account.language),
    ...prices,
    assessment: assessment && { ...assessment, current: isCurrent(assessment) },
    assessmentHistory: runs.map((run) => ({ ...run, current: isCurrent(run) })),
  };
}

export const mayShape = (server: Companion, account: Account) =>
  settingsFor(server, account).contact?.shapeEnabled ?? false;
