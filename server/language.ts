/** Whether whoever wrote the text is answered in Chinese. */
export const isChinese = (text: string) => /\p{Script=Han}/u.test(text);

/** What was said first names a conversation: as much as fits on one line, in whole words, without marks of emphasis. */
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
