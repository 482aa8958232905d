import { lexer } from "marked";
import { readMarkdown } from "./readMarkdown";

const ROUNDS = 25;
const PARAGRAPH =
  "The *evening* was quiet, and so was the street below the window. She had left the **lamp** on, as she always did " +
  "when someone was late (T_T), and the tea had gone cold twice. ";
const textOf = (length: number) =>
  `${PARAGRAPH}\n\n- one **thing**\n- another\n\n`.repeat(Math.ceil(length / PARAGRAPH.length)).slice(0, length);

/** The shortest time of many rounds. Each round reads a different text. */
function timeOf(read: (round: number) => void): number {
  let best = Infinity;
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    read(round);
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/**
 * Compares the time to read formatted replies, complete and arriving, with that of a common Markdown library that does
 * less.
 */
export default function bench(): Promise<void> {
  for (const length of [1_000, 20_000]) {
    const text = textOf(length);
    const ratio = timeOf((round) => readMarkdown(text + round, false)) / timeOf((round) => lexer(text + round));
    console.log(`bench engine-read-${length} ${ratio.toFixed(2)} budget 1.5`);
  }

  // One paragraph that grows word by word, with the previous result given each time.
  let paragraph = PARAGRAPH.repeat(25);
  let before = readMarkdown(paragraph, true);
  const piece = timeOf(() => {
    paragraph += "so *it* ";
    before = readMarkdown(paragraph, true, before);
  });
  const whole = timeOf((round) => lexer(paragraph + round));
  console.log(`bench engine-streamed-piece ${(piece / whole).toFixed(2)} budget 2`);
  return Promise.resolve();
}
