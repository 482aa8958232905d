import { readMarkdown } from "./readMarkdown";

const ROUNDS = 30;
const PIECES = 40;
const PARAGRAPH = "The **evening** was quiet (T_T), and so was the `street` below the *window* of www.x.org.\n\n";

/** Compares the time to read one more piece of a reply with 20,000 characters and of one with 200. */
export default function bench(): Promise<void> {
  const times = { long: Infinity, short: Infinity };
  for (let round = 0; round < ROUNDS; round++) {
    times.long = Math.min(times.long, timeOfPieces(20_000));
    times.short = Math.min(times.short, timeOfPieces(200));
  }
  console.log(`bench read-streamed-piece ${(times.long / times.short).toFixed(2)} budget 2`);
  return Promise.resolve();
}

function timeOfPieces(length: number): number {
  let text = PARAGRAPH.repeat(Math.ceil(length / PARAGRAPH.length));
  let before = readMarkdown(text, true);
  const start = performance.now();
  for (let piece = 0; piece < PIECES; piece++) {
    text += "so *it* ";
    before = readMarkdown(text, true, before);
  }
  return performance.now() - start;
}
