import type { Pausable } from "./pausable";

const SCALAR = /(?:-?(?:0|[1-9]\d*)(?:\.\d+)?(?:[eE][+-]?\d+)?|true|false|null)/y;
// As much as the phone reads in a few milliseconds.
const PAUSE_AFTER = 8192;

const isBlank = (char: string | undefined) => char === " " || char === "\n" || char === "\r" || char === "\t";

function afterBlanks(json: string, from: number): number {
  let at = from;
  while (isBlank(json[at])) at++;
  return at;
}

function endOfScalar(json: string, from: number): number {
  SCALAR.lastIndex = from;
  return SCALAR.test(json) ? SCALAR.lastIndex : -1;
}

function endOfString(json: string, from: number): number {
  for (let quote = json.indexOf('"', from + 1); quote !== -1; quote = json.indexOf('"', quote + 1)) {
    let escapes = 0;
    while (json[quote - 1 - escapes] === "\\") escapes++;
    if (escapes % 2 === 0) return quote + 1;
  }
  return -1;
}

/** What may come next. */
type Place = "value" | "value or end" | "key" | "key or end" | "colon" | "comma or end";

/**
 * Every text value of a JSON document in its order, without the keys; fails on invalid JSON. `JSON.parse` would do for
 * small documents, but holds up the screen for as long as an export of 20 MB takes, and fails on deep nesting.
 */
export function* jsonTexts(json: string): Pausable<string[]> {
  const texts: string[] = [];
  const open: ("{" | "[")[] = [];
  let place: Place = "value";
  let pausedAt = 0;
  const refuse = (): never => {
    throw new SyntaxError("Invalid JSON");
  };

  for (let at = afterBlanks(json, 0); at < json.length; at = afterBlanks(json, at)) {
    if (at - pausedAt > PAUSE_AFTER) {
      pausedAt = at;
      yield;
    }
    const char = json[at]!;
    const container = open.at(-1);
    const isValue: boolean = place === "value" || place === "value or end";
    const isKey: boolean = place === "key" || place === "key or end";
    if (char === '"' && (isValue || isKey)) {
      const end = endOfString(json, at);
      if (end === -1) refuse();
      const text = JSON.parse(json.slice(at, end)) as string;
      if (isValue) texts.push(text);
      place = isValue ? "comma or end" : "colon";
      at = end;
    } else if ((char === "{" || char === "[") && isValue) {
      open.push(char);
      place = char === "{" ? "key or end" : "value or end";
      at++;
    } else if (
      (char === "}" && container === "{" && (place === "key or end" || place === "comma or end")) ||
      (char === "]" && container === "[" && (place === "value or end" || place === "comma or end"))
    ) {
      open.pop();
      place = "comma or end";
      at++;
    } else if (char === "," && container && place === "comma or end") {
      place = container === "{" ? "key" : "value";
      at++;
    } else if (char === ":" && place === "colon") {
      place = "value";
      at++;
    } else {
      at = isValue ? endOfScalar(json, at) : -1;
      if (at === -1) refuse();
      place = "comma or end";
    }
  }
  if (place !== "comma or end" || open.length > 0) refuse();
  return texts;
}
