import type { Account } from "../../account";
import { isChinese } from "../../language";
import type { ReplyScript } from "../replies";
import { mindOf, personaOf } from "./state";

/**
 * Text without a closing mark is cut at the line's end. If it starts with a line break, the match
 * is empty and the whole text is kept.
 */
const firstSentence = (text: string) => /^[^。！？.!?\n]*[。！？.!?]?/u.exec(text)?.[0] || text;

/** What a being has been told to be, and what it remembers, shows in its answers. */
export function asTold(account: Account, beingId: string, question: string, answer: ReplyScript): ReplyScript {
  const persona = personaOf(account, beingId);
  const { entries } = mindOf(account, beingId);
  let { text } = answer;
  if (entries.length > 0 && /what do you remember|你记得什么|还记得什么/i.test(question)) {
    // New memories are put in front, so these are the three latest.
    const known = entries.slice(0, 3).map(({ content }) => `- ${content}`);
    text = [isChinese(question) ? "我记得这些：" : "This is what I remember:", "", ...known].join("\n");
  }
  if (/\b(short|brief|briefly|concise)\b|简短|简洁|短一点/i.test(persona)) text = firstSentence(text);
  // Takes one run of letters and digits: "call me Mary Ann" gives "Mary".
  const name = /(?:call me|叫我)\s*["“「]?([\p{L}\p{N}]+)/iu.exec(persona)?.[1];
  if (name) text = isChinese(question) ? `${name}，${text}` : `${name}, ${text}`;
  return { ...answer, text };
}
