import { isChinese } from "../language";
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

const chinese: ReplyScript[] = [
  { text: "嗯，我在听。你继续说，不用着急。", recallCount: 2 },
  {
    text: "我想了想，也许可以这样安排：\n\n1. **先休息十分钟**，什么都不做\n2. 把最担心的事写下来\n3. 只挑其中一件，今晚做完\n\n剩下的明天再说，好吗？",
    thinking: "听起来有些累。先别给太多建议，给一个小而具体的开始。",
    recallCount: 5,
  },
  { text: "哈哈，这个我记得！上次你也是这么说的 😄", recallCount: 1 },
];

const english: ReplyScript[] = [
  { text: "I'm listening. Take your time.", recallCount: 2 },
  {
    text: "Here's the short version:\n\n| Option | Effort | How it feels |\n| --- | --- | --- |\n| Do it now | high | relieved by noon |\n| Half today | low | a good start |\n\nI'd go with the second. What would the first small step be?",
    thinking: "They want help to decide, not a lecture. Compare two options, then ask one question.",
    recallCount: 4,
  },
  {
    text: "Something like this should do:\n\n```ts\nconst days = Math.ceil((deadline - Date.now()) / 86_400_000);\n```\n\nIt rounds up, so you never promise less time than you have.",
  },
];

/** Asked about its model, a being names it: so a change shows in the next reply. */
const aboutModel = {
  chinese: { text: "我现在用的是 {model}，思考强度：{reasoning}。" },
  english: { text: "I'm thinking with {model}, reasoning: {reasoning}." },
};

/** The same message gets the same answer. */
export function answerTo(text: string): ReplyScript {
  if (/模型/.test(text)) return aboutModel.chinese;
  if (/\bmodel\b/i.test(text)) return aboutModel.english;
  const answers = isChinese(text) ? chinese : english;
  return answers[[...text].length % answers.length]!;
}
