import { companionRPCErrorMessage } from "../rpc/failureTexts";
import { showFeedback } from "./feedback";

/** Tells why something has failed, wherever the user is by then. The text of `key` is for failures without a reason. */
export const tellFailure = (failure: unknown, key: string): number =>
  showFeedback({ kind: "error", text: companionRPCErrorMessage(failure, key) });
