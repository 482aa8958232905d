/** Whether a text counts as Chinese, so that the answer is in Chinese, too. */
export const isChinese = (text: string) => /\p{Script=Han}/u.test(text);

/** A conversation's title from its first words: as much as fits on one line, in whole words, without emphasis. */
export function titleFrom(words: string): string {
  const text = words
    .replace(/\*\*|`+/g, "")
    .trim()
    .replace(/\s+/g, " ");
  const letters = [...text];
  const longest = isChinese(text) ? 18 : 40;
  if (letters.length <= longest) return text;
  const beginning = letters.slice(0, longest).join("");
  return `${isChinese(text) ? beginning : beginning.replace(/[\s,;:]+\S*$/, "")}…`;
}
