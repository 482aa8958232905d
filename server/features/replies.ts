import type { Account } from "../account";
import { isChinese } from "../language";
import { mindOf, personaOf } from "./hippocampus/state";
import type { Said } from "./talk";
import { answerIn, withThought } from "./talk/conversations";

/** How a being answers one message. */
export interface ReplyScript {
  /** "{model}" and "{reasoning}" stand for what the being was set to. */
  text: string;
  thinking?: string;
  recallCount?: number;
  /** Failed attempts before the one that answers. */
  retries?: number;
  /** Milliseconds between two pieces. */
  pace?: number;
  /** The reply breaks off after its text, with this code. */
  failure?: { code: string; reason?: string; retryable?: boolean; actions?: string[]; failure_stage?: string };
  /** The user's message isn't even stored: the whole request fails with this code. */
  refusal?: string;
  /** The model stopped before the end. */
  truncated?: boolean;
}

/** A being names its model when asked, so that developers can see a change of model in the next reply. */
const aboutModel = {
  chinese: { text: "我现在用的是 {model}，思考强度：{reasoning}。" },
  english: { text: "I'm thinking with {model}, reasoning: {reasoning}." },
};

const wantsItShort =
  /\b(be|keep (it|them)|answers?|repl(y|ies)) (very |more )?(short|brief|concise)\b|\b(short|brief|concise) (answers|replies)\b|简短|简洁|短一点/i;

/** What a being says to a message in a long chat; asked `again`, it finds other words. */
export function replyTo(account: Account, beingId: string, chatId: string, said: Said, again?: boolean): ReplyScript {
  const { text } = said;
  if (/模型/.test(text)) return aboutModel.chinese;
  if (/\bmodel\b/i.test(text)) return aboutModel.english;
  const { entries } = mindOf(account, beingId);
  if (entries.length > 0 && /what do you remember|你(还)?记得什么|还记得什么/i.test(text)) {
    const known = entries.slice(0, 3).map(({ content }) => `- ${content}`);
    const opening = isChinese(text) ? "我记得这些：" : "This is what I remember:";
    return { text: [opening, "", ...known].join("\n"), recallCount: known.length };
  }
  const { thought, messages } = withThought(answerIn(account, beingId, chatId, said, again));
  const words = messages.filter((message) => message !== "sticker");
  const isShort = wantsItShort.test(`${personaOf(account, beingId)}\n${account.user.preference_text ?? ""}`);
  return { text: (isShort ? words.slice(-1) : words).join("\n\n"), thinking: thought, recallCount: 1 };
}
