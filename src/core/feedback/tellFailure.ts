import { companionRPCErrorMessage } from "../rpc/failureTexts";
import { showFeedback } from "./feedback";

/** Shows why something has failed, whatever page the user is on by then. `key` names the text for unknown reasons. */
export const tellFailure = (failure: unknown, key: string): number =>
  showFeedback({ kind: "error", text: companionRPCErrorMessage(failure, key) });
