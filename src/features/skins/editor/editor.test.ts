/*
 * Checks two functions behind the skin editor page: one turns conversation items into timeline
 * rows, the other derives from conversation, run, link and flags what the page may offer. The
 * tests build plain objects and compare results, without a server or rendering. Each case spreads
 * over a complete base object, so that only the fields it names explain a different result.
 */
import type { SkinConversationItem, SkinEvent } from "@/skins/designer/conversation.types";
import { editorPageState } from "@/skins/designer/pageState";
import { groupSkinMessages } from "@/skins/designer/timeline";

const item = (id: string, values: Partial<SkinConversationItem> = {}): SkinConversationItem => ({
  id,
  runId: id,
  role: "assistant",
  text: "",
  status: "completed",
  events: [],
  images: [],
  previews: [],
  ...values,
});
/**
 * The status belongs to the tool call inside the event and is independent of the status of the
 * item that holds the event.
 */
const step = (status: string): SkinEvent => ({
  id: "1",
  text: "",
  tool: { toolName: "edit_files", status, targets: [], imageOperation: 0, startedAt: 0, finishedAt: 0 },
});
const said = (text: string) => ({ text, events: [{ id: "1", text }] });

test("attempts that came to nothing are folded, and steps still running leave no row", () => {
  const failed = { status: "failed", events: [step("failed")] };
  const shown = groupSkinMessages([
    item("wish", { role: "user", text: "Green" }),
    item("first", failed),
    item("empty", { status: "failed" }),
    item("second", failed),
  ]);
  // Three failed attempts in a row give one row under the id of the first, with 2 interruptions
  // instead of 3.
  expect(shown.map(({ id, endStatus, interruptions }) => [id, endStatus, interruptions?.length])).toEqual([
    ["wish", undefined, undefined],
    ["first", "failed", 2],
  ]);
  // The item is running in both cases, so the status of its step alone decides between no row and
  // one row.
  expect(groupSkinMessages([item("now", { status: "running", events: [step("running")] })])).toEqual([]);
  expect(groupSkinMessages([item("now", { status: "running", events: [step("completed")] })])).toHaveLength(1);
});

test("what the page offers follows from conversation, run and link", () => {
  const idle = {
    ready: false,
    everReady: false,
    activated: false,
    connectionError: "" as const,
    pairingToken: "",
    isConnected: false,
    isConnecting: false,
    canActivate: true,
  };
  const ready = { ...idle, pairingToken: "mine", ready: true, everReady: true, activated: true, isConnected: true };
  const flags = { submitting: false, stopPending: false };
  const of = (items: SkinConversationItem[], running = false) => ({ items, running, loaded: true });
  const question = { id: "asks", questions: [] };
  const run = { skinId: "1", userId: "1", runId: "new", input: item("new", { role: "user", text: "Green" }) };

  expect(editorPageState(of([]), undefined, idle, flags)).toMatchObject({ canEdit: true, ready: false, obstacle: "" });
  // Only ready changes here, while everReady stays true. That separates a lost link from idle,
  // which was never ready and shows no obstacle.
  const lost = { ...ready, ready: false };
  expect(editorPageState(of([]), undefined, lost, flags).obstacle).toBe("skinStudio.reconnecting");
  const taken = { ...lost, connectionError: "occupied" as const };
  expect(editorPageState(of([]), undefined, taken, flags).obstacle).toBe("skinStudio.connectionErrors.occupied");
  expect(editorPageState(of([item("asks", { question })]), undefined, ready, flags)).toMatchObject({
    waiting: true,
    canEdit: false,
  });
  expect(editorPageState(of([item("old", { status: "canceled" })]), undefined, ready, flags).canContinue).toBe(true);

  // The designer's answer may arrive before the history contains the user's request.
  const early = editorPageState(of([item("old"), item("new", said("Sure"))]), run, ready, flags);
  // Two items come in and three go out: the run's input is placed before the answer. Both have the
  // id "new", so the role is needed to tell them apart.
  expect(early.items.map(({ id, role }) => `${id} ${role}`)).toEqual(["old assistant", "new user", "new assistant"]);
  expect(early.running).toBe(true);
  // A run that was started on another device doesn't keep the user on the page.
  const runsHere = [ready, lost, taken, idle].map((link) => editorPageState(of([], true), run, link, flags).isOwnRun);
  // A link that is merely not ready still counts as this device's own. It stops counting once the
  // connection error is "occupied".
  expect(runsHere).toEqual([true, true, false, false]);
  // The stopped run's id outweighs a conversation that still reports running.
  expect(editorPageState(of([], true), run, ready, { ...flags, stoppedRunId: "new" }).running).toBe(false);
});
