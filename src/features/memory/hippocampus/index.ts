import { createTurns } from "../loom/turns";
import { createAssessments } from "../personality/assessments";
import { createExchange } from "./exchange";
import { createView, newVisit, type HippocampusParts, type MemoryEntryRef } from "./view";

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
    /** What was opened, picked or told ends with the visit; what is under way or in doubt goes on. */
    endVisit() {
      const { revisionEntry, questionnaireId, visit } = store.getState();
      const goesOn = exchange.isOpen() ? { revisionEntry, questionnaireId } : {};
      store.setState({ ...newVisit, visit: visit + 1, ...goesOn });
    },
    ...createTurns(parts, store, exchange),
    ...createAssessments(parts, store, exchange),
  };
}
