import { createTurns } from "../loom/turns";
import { createAssessments } from "../personality/assessments";
import { createExchange } from "./exchange";
import { createView, type HippocampusParts, type MemoryEntryRef } from "./view";

export type { HippocampusTab, HippocampusView, LoomDecision, MemoryEntryRef } from "./view";
export type Hippocampus = ReturnType<typeof createHippocampus>;

/**
 * What a being remembers and who it is, as the server last told, and what the user asks to change. It lives as long as
 * the session, and all pages of the being share it: nothing that is under way ends with a page.
 */
export function createHippocampus(parts: HippocampusParts) {
  const store = createView();
  const exchange = createExchange(parts, store);
  const { reload, follow } = exchange;

  return {
    store,
    reload,
    follow,
    setRevisionEntry: (revisionEntry?: MemoryEntryRef) => store.setState({ revisionEntry }),
    ...createTurns(parts, store, exchange),
    ...createAssessments(parts, store, exchange),
  };
}
