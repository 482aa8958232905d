// Hermes has no Intl.Segmenter, so a whole character is approximated by what joins emoji together:
// variation selectors, skin tones, joiners, combining marks, keycaps, tags, and pairs of regional indicators.
const CHARACTER =
  /\p{Regional_Indicator}{2}|.(?:[\p{M}\u{FE0F}\u{20E3}\u{1F3FB}-\u{1F3FF}\u{E0020}-\u{E007F}]|\u{200D}.)*/gsu;

/** The text's characters as a reader counts them: an emoji of several code points is one. */
export function characters(text: string): string[] {
  return text.match(CHARACTER) ?? [];
}

export function firstCharacter(text: string): string {
  return characters(text.trim().slice(0, 64))[0] ?? "";
}

/** At most `count` whole characters of the text, never half an emoji. */
export function cutCharacters(text: string, count: number): string {
  return text.length <= count ? text : characters(text).slice(0, count).join("");
}

// Limits that the server checks count code points, not what a reader takes for one character.

export function codePointCount(text: string): number {
  let count = 0;
  for (const _ of text) count++;
  return count;
}

/** At most `count` code points of the text, as the server's limits count them. */
export function cutCodePoints(text: string, count: number): string {
  return text.length <= count ? text : [...text.slice(0, count * 2)].slice(0, count).join("");
}

/** What stands in place of a missing picture: the first two characters of the name. */
export function initials(name: string): string {
  return cutCharacters(name.trim().slice(0, 64), 2).toUpperCase();
}

/** What a failure says, for logs. */
export const textOfFailure = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);

/** Isolates Hebrew and Arabic names: their direction would otherwise change the order of the words around them. */
export const isolated = (name: string): string =>
  /[\p{Script=Hebrew}\p{Script=Arabic}]/u.test(name) ? `\u2068${name}\u2069` : name;
