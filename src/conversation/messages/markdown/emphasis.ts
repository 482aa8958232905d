import type { Code, Construct, Extension, TokenizeContext } from "micromark-util-types";

const ASTERISK = 42;
const UNDERSCORE = 95;
const BRACE = 123;
/** Bold italics take three; a longer row is drawn by its author. */
const LONGEST = 3;

/**
 * What people and beings mean as emphasis, where markdown's own rules differ:
 * - They tell the asterisks that begin emphasis from those that end it by the spaces around, and Chinese has none:
 *   "**注意：**请" would keep its asterisks, and so would "**Great!**🎉". Next to such it is enough that they touch a text.
 * - "5*3=15*2" is a sum, "2**3" a power, "x_{1}" a formula, "苹果*3" an amount, and "s**t" hides a letter.
 */
const attention: Construct = {
  name: "messageEmphasis",
  tokenize(effects, ok, nok) {
    const before = this.previous;
    const settle: typeof ok = (after) => {
      const marks = this.events.at(-1)?.[1];
      if (!marks) return ok(after);
      const length = marks.end.offset - marks.start.offset;
      const isInSum = length === 1 ? isLatin : isDigit;
      const isAsterisk = this.sliceSerialize(marks).startsWith("*");
      if (length > LONGEST || (isAsterisk ? isInSum(before) && isInSum(after) : after === BRACE)) {
        marks._open = marks._close = false;
      } else if (isAsterisk) {
        if (isSpaceless(before) || isSpaceless(after)) {
          marks._open ||= isText(after);
          marks._close ||= isText(before);
        }
        const isAmount = length === 1 && isSpaceless(before) && isDigit(after);
        if (isAmount || (isLatin(before) && isLatin(after))) marks._open = false;
      }
      return ok(after);
    };
    return parserAttention(this).tokenize.call(this, effects, settle, nok);
  },
  resolveAll: (events, context) => parserAttention(context).resolveAll?.(events, context) ?? events,
};

export const emphasis: Extension = { text: { [ASTERISK]: attention, [UNDERSCORE]: attention } };

/** What the parser itself does with asterisks and underscores. */
function parserAttention({ parser }: TokenizeContext) {
  const construct = [parser.constructs.text[ASTERISK]].flat().find((known) => known?.name === "attention");
  if (!construct) throw new Error("The parser knows no emphasis");
  return construct;
}

// The parser's codes for the ends of lines and of the text are no characters.
const matches = (code: Code, pattern: RegExp) => code !== null && code > 0 && pattern.test(String.fromCharCode(code));
const isDigit = (code: Code) => matches(code, /\d/);
const isLatin = (code: Code) => matches(code, /[a-z0-9]/i);
/** What stands next to other words without a space: Chinese, Japanese, Korean endings, emojis and quotation marks. */
const isSpaceless = (code: Code) => matches(code, /[\u2018-\u201D\u2026\u3000-\u9FFF\uAC00-\uDFFF\uFF00-\uFFEF]/);
/** What emphasis can begin or end with: no space, and not the eyes of "*^_^*". */
const isText = (code: Code) => matches(code, /[^\s^<>~]/);
