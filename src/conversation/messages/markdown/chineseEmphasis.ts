import type { Code, Extension, TokenizeContext } from "micromark-util-types";

const ASTERISK = 42;

/**
 * Markdown tells the asterisks that begin emphasis from those that end it by the spaces around, and Chinese has none:
 * by the parser's own rules "**注意：**请" keeps its asterisks. Next to Chinese it is enough that they touch a text.
 */
export const chineseEmphasis: Extension = {
  text: {
    [ASTERISK]: {
      tokenize(effects, ok, nok) {
        const before = this.previous;
        const settle: typeof ok = (after) => {
          const asterisks = this.events.at(-1)?.[1];
          if (asterisks && (isChinese(before) || isChinese(after))) {
            asterisks._open ||= isText(after);
            asterisks._close ||= isText(before);
          }
          return ok(after);
        };
        return emphasisOf(this).tokenize.call(this, effects, settle, nok);
      },
      resolveAll: (events, context) => emphasisOf(context).resolveAll?.(events, context) ?? events,
    },
  },
};

/** What the parser itself does with asterisks. */
function emphasisOf({ parser }: TokenizeContext) {
  const emphasis = [parser.constructs.text[ASTERISK]].flat().find((construct) => construct?.name === "attention");
  if (!emphasis) throw new Error("The parser knows no emphasis");
  return emphasis;
}

// The parser's codes for the ends of lines and of the text are no characters.
const matches = (code: Code, pattern: RegExp) => code !== null && code > 0 && pattern.test(String.fromCharCode(code));
const isChinese = (code: Code) => matches(code, /[\u2018-\u201D\u2026\u3000-\u9FFF\uFF00-\uFFEF]/);
/** What emphasis can begin or end with: no space, and not the eyes of "*^_^*". */
const isText = (code: Code) => matches(code, /[^\s^<>~]/);
