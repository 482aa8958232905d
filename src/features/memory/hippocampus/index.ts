import { createTurns } from "../loom/turns";
import { createAssessments } from "../personality/assessments";
import { createExchange } from "./exchange";
import { createView, newVisit, type HippocampusParts, type MemoryEntryRef } from "./view";

export type { HippocampusTab, HippocampusView, LoomDecision, MemoryEntryRef } from "./view";
export type Hippocampus = ReturnType<typeof createHippocampus>;

/**
 * A being's memory and personality as the server last sent them, and the user's changes to them. It lives as long as
 * the session and is shared by all pages about the being, so that running actions continue when a page closes.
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
    /**
     * Resets what was opened, chosen or reported during the visit. Running actions, and those with an unknown outcome,
     * keep what they need.
     */
    endVisit() {
      const { revisionEntry, questionnaireId, visit } = store.getState();
      const goesOn = exchange.isOpen() ? { revisionEntry, questionnaireId } : {};
      store.setState({ ...newVisit, visit: visit + 1, ...goesOn });
    },
    ...createTurns(parts, store, exchange),
    ...createAssessments(parts, store, exchange),
  };
}
