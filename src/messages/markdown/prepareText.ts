// Code and addresses mean what they say: no character is ever added to them. An unclosed fence reaches to the end.
const LITERAL = new RegExp(
  [
    /^[ \t>]*(?<ticks>`{3,})[^`\n]*(?:\n(?:[^]*?\n)??[ \t>]*\k<ticks>`*[ \t]*$|[^]*)/,
    /^[ \t>]*(?<tildes>~{3,})[^\n]*(?:\n(?:[^]*?\n)??[ \t>]*\k<tildes>~*[ \t]*$|[^]*)/,
    /(?<![\\`])(?<span>`+)(?!`)(?:(?!\n[ \t]*\n)[^])*?(?<!`)\k<span>(?!`)/,
    /https?:\/\/[^\s)]+/,
  ]
    .map(({ source }) => source)
    .join("|"),
  "gimu",
);

// "(☺ *)" and other symbols in parentheses, "¯\_(ツ)_/¯", "(T_T)". A part longer than these is no face.
const EMOTICON = new RegExp(
  [
    /\([^\n]{0,48}[\u2639-\u27BF\uD800-\uDFFF][^\n]{0,48}\)/,
    /¯\\?_[^\n]{1,32}_[^\n]{0,8}¯/,
    /\([^\n]{0,48}[*_][^\n]{0,48}\)/,
  ]
    .map(({ source }) => source)
    .join("|"),
  "gu",
);

// Words that are really emphasised, as in "(this is **important**)", come first and stay as they are.
const MARKER = /(?<![\\*_])([*_]{1,3})(?=[\p{L}\p{N}])[^*_\n]+[\p{L}\p{N}\p{Po}]\1(?![*_])|(?<!\\)[*_]/gu;

/** Keeps the asterisks and underscores of emoticons from being read as emphasis. */
export function protectEmoticons(text: string): string {
  const protect = (plain: string) =>
    plain.replace(EMOTICON, (face) => face.replace(MARKER, (marker, emphasis) => (emphasis ? marker : `\\${marker}`)));
  let result = "";
  let end = 0;
  for (const { 0: literal, index } of text.matchAll(LITERAL)) {
    result += protect(text.slice(end, index)) + literal;
    end = index + literal.length;
  }
  return result + protect(text.slice(end));
}

/** Where the one `marker` outside code stands that has no partner yet; the last one when their number is odd. */
export function findUnmatchedMarker(text: string, marker: "*" | "_"): number | undefined {
  const blank = (literal: string) => " ".repeat(literal.length);
  // A code span whose end hasn't arrived yet reaches to the end of its paragraph.
  const prose = text.replace(LITERAL, blank).replace(/(?<!\\)`(?:(?!\n[ \t]*\n)[^])*$/, blank);
  let unmatched: number | undefined;
  for (const { 0: found, index } of prose.matchAll(/\\[^]|[*_]/gu)) {
    if (found === marker) unmatched = unmatched === undefined ? index : undefined;
  }
  return unmatched;
}

/** Keeps the rest of an arriving text from jumping into italics until the emphasis that has begun is closed. */
export function stabilizeStreamingMarkdown(text: string): string {
  return (["*", "_"] as const).reduce((stable, marker) => {
    const at = findUnmatchedMarker(stable, marker);
    return at === undefined ? stable : `${stable.slice(0, at)}\\${stable.slice(at)}`;
  }, text);
}

export function prepareMarkdownText(text: string, streaming: boolean): { text: string } {
  const protectedText = protectEmoticons(text);
  return { text: streaming ? stabilizeStreamingMarkdown(protectedText) : protectedText };
}
