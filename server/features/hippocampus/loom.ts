/*
 * Lets the user shape a being by talking to it. A message starts a turn that runs in the
 * background, reports its stages and ends as answered, failed or pending with a proposal. A
 * pending proposal changes nothing until the user confirms it; an applied one can be undone. The
 * mind's version is noted in the turn when the proposal is made and again when it is applied, so
 * that both steps can be checked for freshness.
 */
import { setTimeout as sleep } from "node:timers/promises";
import { Code } from "@connectrpc/connect";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { refusal, type Caller, type Feature } from "../../feature";
import { isChinese } from "../../language";
import { requireBeing } from "../beings";
import { moveResonance } from "../wallet/balance";
import { isFresh, mayShape, mindOf, personaOf, stateOf, thinking, type Proposal, type Turn } from "./state";

const STAGES = ["understanding", "recalling", "composing", "verifying"];
const COST = 3n;

/**
 * What the user wrote, and the memory it is about. If the id matches no memory, the text is taken
 * as a general wish.
 */
interface Wish {
  text: string;
  memoryKind: string;
  memoryId: string;
}

/** The change that a wish leads to; nothing for a question, which only gets an answer. */
function proposalFor(account: Account, beingId: string, { text, memoryKind, memoryId }: Wish): Proposal | undefined {
  const memory = mindOf(account, beingId).entries.find(({ id }) => id === memoryId);
  if (memory) {
    // The kind comes from the request, not from the entry found. Any kind other than these two
    // leads to the correction of an implicit memory.
    const action = { editable: "update", context: "correct_context" }[memoryKind] ?? "correct_implicit";
    return { memoryAction: action, beforeMemory: memory.content, afterMemory: text };
  }
  // Comes before the check for "remember", so "Remember my birthday?" is answered as a question
  // and stores nothing.
  if (/[?？]$/.test(text)) return undefined;
  const toRemember = /^(?:please )?(?:remember|请?记住)[:：,，]?\s*(?:that )?(.+)$/is.exec(text)?.[1];
  if (toRemember) return { memoryAction: "create", afterMemory: toRemember };
  const before = personaOf(account, beingId);
  // Any other text is added to the persona as a new line. The old persona is kept in the proposal
  // for undoing; if it is empty, the filter avoids a blank first line.
  return {
    instructionChanged: true,
    beforeInstruction: before,
    afterInstruction: [before, text].filter(Boolean).join("\n"),
  };
}

async function think({ server, account }: Caller, beingId: string, turn: Turn, wish: Wish): Promise<void> {
  for (const stage of STAGES) {
    server.tell(account, { type: "loom_progress", being_id: beingId, request_id: turn.id, stage });
    await sleep(thinking(server).stage);
  }
  // The user may have deleted the being meanwhile.
  if (!account.ledger.find("beings", beingId)) return;
  // Spreading counts code points, so an emoji that takes two UTF-16 units counts as one character.
  // A failed turn costs nothing.
  if ([...wish.text].length < 2) Object.assign(turn, { status: "failed", failureReason: "hippocampus.notUnderstood" });
  else {
    const proposal = proposalFor(account, beingId, wish);
    const answer = isChinese(wish.text)
      ? "我就是你看到的这样。想让我有什么不同，直接告诉我就好。"
      : "I'm just as you see me. Tell me what you'd like to be different.";
    // Read after the waiting, since the user can edit memories while the stages run. The version
    // from the start of the turn could already be outdated.
    const { version } = mindOf(account, beingId);
    const outcome = proposal ? { status: "pending", proposal } : { status: "answered", assistantText: answer };
    Object.assign(turn, { ...outcome, version, memoryId: wish.memoryId, charged: COST });
    moveResonance(server, account, -COST);
  }
  server.tell(account, { type: "resource_changed", resource: "hippocampus" });
}

/**
 * Without an instruction the persona becomes empty, which is how undoing restores a being that had
 * none.
 */
function setPersona(account: Account, beingId: string, custom_instruction = ""): void {
  const being = requireBeing(account, beingId);
  account.change((write) => write.put("beings", { ...being, custom_instruction, updated_at: Date.now() }));
}

function apply(server: Companion, account: Account, beingId: string, turn: Turn): void {
  const { instructionChanged, afterInstruction, memoryAction, afterMemory = "" } = turn.proposal ?? {};
  const mind = mindOf(account, beingId);
  if (instructionChanged) setPersona(account, beingId, afterInstruction);
  if (memoryAction === "create") {
    // The new id is kept in the turn, so that undoing can find the memory it has to remove.
    turn.memoryId = server.newId();
    mind.entries.unshift({ id: turn.memoryId, kind: "editable", content: afterMemory, source: "" });
  } else if (memoryAction) writeMemory(account, beingId, turn.memoryId, afterMemory);
  turn.status = "applied";
  // The turn takes the version that its own change produced. With the earlier number, its own
  // change would look like somebody else's when the user wants to undo it.
  turn.version = ++mind.version;
}

function revert(account: Account, beingId: string, turn: Turn): void {
  const { instructionChanged, beforeInstruction, memoryAction, beforeMemory = "" } = turn.proposal ?? {};
  const mind = mindOf(account, beingId);
  if (instructionChanged) setPersona(account, beingId, beforeInstruction);
  if (memoryAction === "create") mind.entries = mind.entries.filter(({ id }) => id !== turn.memoryId);
  else if (memoryAction) writeMemory(account, beingId, turn.memoryId, beforeMemory);
  // The status stays "applied"; this mark alone tells that the change was taken back and makes a
  // second undo do nothing.
  turn.undone = true;
  mind.version++;
}

function writeMemory(account: Account, beingId: string, id: string | undefined, content: string): void {
  const entry = mindOf(account, beingId).entries.find((known) => known.id === id);
  // A memory that no longer exists is skipped without an error.
  if (entry) entry.content = content;
}

function requireShaping({ server, account }: Caller): void {
  if (!mayShape(server, account)) throw refusal("hippocampus.shapeDisabled", Code.PermissionDenied);
}

function requireTurn(account: Account, beingId: string, id: string): Turn {
  const turn = mindOf(account, beingId).turns.find((known) => known.id === id);
  if (!turn) throw refusal("hippocampus.versionChanged", Code.NotFound);
  return turn;
}

export const loomCalls: Feature["calls"] = {
  sendLoomMessage({ beingId, requestId, text, memoryKind, memoryId }, caller) {
    requireShaping(caller);
    const { account } = caller;
    const { turns, version } = mindOf(account, beingId);
    // A known id means that the answer to the first request got lost: the turn mustn't begin again.
    if (!turns.some(({ id }) => id === requestId)) {
      // One turn at a time for each being, so two proposals are never worked out side by side.
      if (turns.some(({ status }) => status === "running")) {
        throw refusal("hippocampus.turnRunning", Code.FailedPrecondition);
      }
      const turn: Turn = { id: requestId, userText: text, assistantText: "", status: "running", version };
      turns.push(turn);
      // Not awaited: the caller gets the state with the running turn at once and learns of the
      // rest through events.
      void think(caller, beingId, turn, { text, memoryKind, memoryId });
    }
    return stateOf(account, beingId);
  },
  resolveLoomChange({ beingId, turnId, decision }, caller) {
    requireShaping(caller);
    const { server, account } = caller;
    const turn = requireTurn(account, beingId, turnId);
    const wanted = decision === "confirm" ? "applied" : "cancelled";
    // A repeated decision gives the state again and applies nothing twice.
    if (turn.status === wanted) return stateOf(account, beingId);
    // Cancelling writes nothing to the mind, so it is possible even if the mind has changed since.
    // Confirming has to pass the freshness check as well.
    const isPossible = turn.status === "pending" && (wanted === "cancelled" || isFresh(account, beingId, turn));
    if (!isPossible) throw refusal("hippocampus.versionChanged", Code.FailedPrecondition);
    if (wanted === "applied") apply(server, account, beingId, turn);
    else turn.status = "cancelled";
    return stateOf(account, beingId);
  },
  undoLoomChange({ beingId, turnId }, caller) {
    requireShaping(caller);
    const { account } = caller;
    const turn = requireTurn(account, beingId, turnId);
    if (!turn.undone) {
      const isPossible = turn.status === "applied" && isFresh(account, beingId, turn);
      if (!isPossible) throw refusal("hippocampus.versionChanged", Code.FailedPrecondition);
      revert(account, beingId, turn);
    }
    return stateOf(account, beingId);
  },
};
