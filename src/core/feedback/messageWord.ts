import { feedback, showFeedback } from "./feedback";

let told = 0;

/** Tells the user why a message wasn't sent. */
export function tellOfMessage(text: string): void {
  told = showFeedback({ kind: "error", text });
}

/** Called when the next message is sent: the earlier failure no longer matters. */
export const takeBackWord = (): void => feedback.dismiss(told);
