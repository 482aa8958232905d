import { understand } from "./understand";

const LONGEST = 140;

const smallWords = new Set(
  "a an the my your our is are was were do does did you i me we it that this what when where who how old still remember told tell said say saying mention mentioned about just ever earlier before of to in on for and or called name have has had s".split(
    " ",
  ),
);
const smallCharacters =
  /[我你他她它的了吗呢吧是什么谁叫记得说过告诉哪天时候几岁还刚才之前上次昨天家有没跟和在来讲提这那些个名字，。？！\s?!,.]/gu;

const wordsOf = (text: string, zh: boolean): Set<string> =>
  zh
    ? new Set(text.replace(smallCharacters, ""))
    : new Set(
        (text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [])
          .filter((word) => !smallWords.has(word))
          .map((word) => word.replace(/(?<=...)(ing|ed|s)$/, "")),
      );

/** Whether the user has told something, instead of asking or only reacting. */
export const isTold = (text: string) =>
  !/[?？]\s*$/.test(text) && !understand(text, /\p{Script=Han}/u.test(text)).isQuestion && [...text.trim()].length > 5;

/** What the user has told about a question's subject. If it names none, something that they told lately. */
export function recall(question: string, earlier: string[], zh: boolean): string | undefined {
  const told = earlier.filter(isTold);
  const asked = wordsOf(question, zh);
  const shared = (text: string) => [...wordsOf(text, zh)].filter((word) => asked.has(word)).length;
  const most = Math.max(0, ...told.map(shared));
  // For a question without a subject: the longest of the latest messages.
  const fullest = told.slice(-6).toSorted((one, other) => other.length - one.length)[0];
  const found = asked.size === 0 ? fullest : most > 0 ? told.findLast((text) => shared(text) === most) : undefined;
  if (!found) return undefined;
  const letters = [...found.trim().replace(/\s+/g, " ")];
  return letters.length > LONGEST ? `${letters.slice(0, LONGEST).join("")}…` : letters.join("");
}
