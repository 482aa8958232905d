import type { Construct, Extension, TokenizeContext } from "micromark-util-types";

// Nobody writes so many, but a being caught in a loop does. For each the parser goes through all before it: that would
// take seconds.
const MOST_MARKS_IN_A_PARAGRAPH = 400;
const MOST_QUOTES_AND_ITEMS = 500;

/** Reads the marks of a text as words where they go on without end. */
export function loopLimits(text: string): Extension {
  const counts = new WeakMap<TokenizeContext, number>();
  const asWord: Construct = {
    name: "markAsWord",
    tokenize(effects, ok, nok) {
      const count = (counts.get(this) ?? 0) + 1;
      counts.set(this, count);
      const isTooMuch = count > MOST_MARKS_IN_A_PARAGRAPH;
      return (mark) => {
        if (!isTooMuch && mark !== ANGLE) return nok(mark);
        effects.enter("data");
        effects.consume(mark);
        return (next) => {
          // "<!" and "<?" draw nothing, and their ends are looked for through the whole text.
          if (!isTooMuch && isTagStart(next)) return nok(next);
          effects.exit("data");
          return ok(next);
        };
      };
    },
  };
  const items = text.match(/^[ \t]*(?:>|[*+-][ \t]|\d+[.)][ \t])/gm)?.length ?? 0;
  return {
    text: Object.fromEntries(Array.from("!&*<[\\]_`~", (mark) => [mark.charCodeAt(0), asWord])),
    disable: { null: items > MOST_QUOTES_AND_ITEMS ? ["blockQuote", "list"] : [] },
  };
}

const ANGLE = "<".charCodeAt(0);
const isTagStart = (code: number | null) => code !== null && code > 0 && /[a-z/]/i.test(String.fromCharCode(code));
