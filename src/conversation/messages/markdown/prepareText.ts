// Chinese goes on right behind an address: its punctuation ends one, and so does a character behind a letter or digit.
const ADDRESS =
  /(?:https?:\/\/|(?<![a-z0-9.])www\.)(?:(?![\u2018-\u201D\u2026\u3000-\u303F\uFF00-\uFFEF]|(?<=[a-z0-9])[\u3040-\u9FFF])[^\s)])+/;

// Code and addresses mean what they say: no character is ever added to them. An unclosed fence reaches to the end.
const LITERAL = new RegExp(
  [
    /^[ \t>]*(`{3,})[^`\n]*(?:\n(?:[^]*?\n)??[ \t>]*\1`*[ \t]*$|[^]*)/,
    /^[ \t>]*(~{3,})[^\n]*(?:\n(?:[^]*?\n)??[ \t>]*\1~*[ \t]*$|[^]*)/,
    /(?<![\\`])(`+)(?!`)(?:(?!\n[ \t]*\n)[^])*?(?<!`)\1(?!`)/,
    ADDRESS,
  ]
    // Each looks for the end that fits its own beginning.
    .map(({ source }, index) => source.replace("\\1", `\\${index + 1}`))
    .join("|"),
  "gimu",
);

// "(☺ *)" and other symbols in parentheses, "¯\_(ツ)_/¯", "(T_T)", "*^_^*". A part longer than these is no face.
const EMOTICON = new RegExp(
  [
    /\([^\n]{0,48}[\u2639-\u27BF\uD800-\uDFFF][^\n]{0,48}\)/,
    /¯\\?_[^\n]{1,32}_[^\n]{0,8}¯/,
    /\([^\n]{0,48}[*_][^\n]{0,48}\)/,
    /\*[\^>~][^\s*]{1,4}[\^<~]\*/,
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

/** Says where an address ends that Chinese follows: the parser would take all up to the next space for a part of it. */
export function encloseAddresses(text: string): string {
  return text.replace(LITERAL, (literal: string, ...match) => {
    const index = match.find((part) => typeof part === "number") ?? 0;
    const next = text.charAt(index + literal.length);
    const endsByItself = !/^[hw]/i.test(literal) || /^[\s)]?$/.test(next);
    const isEnclosed = /<$|\]\($/.test(text.slice(Math.max(0, index - 2), index));
    if (endsByItself || isEnclosed) return literal;
    return /^w/i.test(literal) ? `[${literal}](http://${literal})` : `<${literal}>`;
  });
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
  const protectedText = protectEmoticons(encloseAddresses(text));
  return { text: streaming ? stabilizeStreamingMarkdown(protectedText) : protectedText };
}
