import { feedback, showFeedback } from "./feedback";

let told = 0;

/** Why a message didn't go out, or what became of it. */
export function tellOfMessage(text: string): void {
  told = showFeedback({ kind: "error", text });
}

/** The next one is on its way: whoever has sent it again mustn't read any more that it was lost. */
export const takeBackWord = (): void => feedback.dismiss(told);
