import type { MessageInitShape } from "@bufbuild/protobuf";
import { Code } from "@connectrpc/connect";
import type {
  HippocampusEntrySchema,
  LoomTurnSchema,
  PersonalityAssessmentSchema,
  QuestionnaireResultSchema,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith, refusal } from "../../feature";
import { requireBeing } from "../beings";
import { settingsFor } from "../clientSettings";
import { prices, questionnaires } from "./questions";

type Plain<Schema extends Parameters<typeof keyOf>[0]> = Omit<MessageInitShape<Schema>, "$typeName" | "$unknown">;
declare function keyOf(
  schema:
    | typeof HippocampusEntrySchema
    | typeof LoomTurnSchema
    | typeof PersonalityAssessmentSchema
    | typeof QuestionnaireResultSchema,
): void;

export type Entry = Required<Pick<Plain<typeof HippocampusEntrySchema>, "id" | "kind" | "content" | "source">>;
export type Assessment = Plain<typeof PersonalityAssessmentSchema> & { id: string; persona: string };
export type Run = Plain<typeof QuestionnaireResultSchema> & { id: string; persona: string };

/** What a turn would change, and how to take that back. */
export interface Turn extends Plain<typeof LoomTurnSchema> {
  id: string;
  status: string;
  /** The state that the proposal was made for. */
  madeFor: number;
  apply?: () => void;
  revert?: () => void;
}

interface Mind {
  /** Rises with each change, so that proposals made before can tell. */
  version: number;
  entries: Entry[];
  turns: Turn[];
  assessment?: Assessment;
  runs: Run[];
}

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

/** The persona and the model, as results remember them. */
export const snapshotOf = (account: Account, beingId: string) =>
  `${requireBeing(account, beingId).model_id} ${personaOf(account, beingId)}`;

export function stateOf(server: Companion, account: Account, beingId: string, language = "") {
  const { version, entries, turns, assessment, runs } = mindOf(account, beingId);
  const now = snapshotOf(account, beingId);
  const isCurrent = ({ persona }: { persona: string }) => persona === now;
  return {
    version: String(version),
    entries,
    turns: turns.map(({ proposal, madeFor, ...turn }) => ({
      ...turn,
      proposal: proposal && turn.status === "pending" ? { ...proposal, canConfirm: madeFor === version } : undefined,
    })),
    requiredRevision: BigInt(account.ledger.revision),
    questionnaires: questionnaires(language || languageOf(server, account)),
    ...prices,
    assessment: assessment && { ...assessment, current: isCurrent(assessment) },
    assessmentHistory: runs.map((run) => ({ ...run, current: isCurrent(run) })),
  };
}

const languages = keptWith((_account: Account) => ({ last: "" }));
/** In which language the account last asked for something. */
export const rememberLanguage = (account: Account, language: string) => void (languages(account).last = language);
const languageOf = (_server: Companion, account: Account) => languages(account).last || "zh-CN";

export const mayShape = (server: Companion, account: Account) =>
  settingsFor(server, account).contact?.shapeEnabled ?? false;
