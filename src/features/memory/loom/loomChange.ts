import type { LoomProposal, LoomUsage } from "@/core/rpc/gen/companion/v1/companion_pb";

interface LoomChangePart {
  title:
    "personaChange" | "memoryCreate" | "impressionCorrect" | "contextCorrect" | "memoryUpdate" | "retireImpression";
  before: string;
  after: string;
  excerpt: string;
}

const COMMON_SHOWN = 40;
const CHANGE_SHOWN = 200;

/** A window of the new text around the first difference. */
function excerptOf(before: string, after: string): string {
  const [old, fresh] = [[...before], [...after]];
  let same = 0;
  while (same < old.length && same < fresh.length && old[same] === fresh[same]) same++;
  const start = Math.max(0, same - COMMON_SHOWN);
  const end = Math.min(fresh.length, same + CHANGE_SHOWN);
  return `${start > 0 ? "…" : ""}${fresh.slice(start, end).join("")}${end < fresh.length ? "…" : ""}`;
}

function memoryTitle(action: string): LoomChangePart["title"] {
  if (action === "create") return "memoryCreate";
  if (action === "correct_implicit") return "impressionCorrect";
  if (action === "correct_context") return "contextCorrect";
  return "memoryUpdate";
}

/** Cards and the reading page name a part by its place in this list. */
export function buildLoomChangeParts(proposal: LoomProposal): LoomChangePart[] {
  const parts: LoomChangePart[] = [];
  const add = (title: LoomChangePart["title"], before: string, after: string) =>
    parts.push({ title, before, after, excerpt: excerptOf(before, after) });
  if (proposal.instructionChanged) add("personaChange", proposal.beforeInstruction, proposal.afterInstruction);
  if (proposal.memoryAction) add(memoryTitle(proposal.memoryAction), proposal.beforeMemory, proposal.afterMemory);
  if (proposal.correction) add("memoryCreate", "", proposal.correction);
  for (const { content } of proposal.retiredImpressions) add("retireImpression", content, "");
  return parts;
}

export function scopeKey({ instructionChanged, memoryAction }: LoomProposal): string {
  if (instructionChanged && memoryAction) return "hippocampus.scopeBoth";
  return instructionChanged ? "hippocampus.scopePersona" : "hippocampus.scopeMemory";
}

const uncertain = ["timeout", "calculation_failed", "failed"];
const settled = ["free", "succeeded", "llm_failed_no_charge"];

/** Text key for what is known about a turn's cost. Undefined if the amount alone says everything. */
export function usageNoteKey(usage: LoomUsage | undefined): string | undefined {
  if (!usage) return "hippocampus.usageUnavailable";
  const { states, charged } = usage;
  if (states.some((state) => uncertain.includes(state))) return "hippocampus.usageUncertain";
  if (states.includes("pending")) return "hippocampus.usagePending";
  if (states.length === 0 || !states.every((state) => settled.includes(state))) return "hippocampus.usageUnavailable";
  return charged > 0n ? undefined : "hippocampus.usageFree";
}
