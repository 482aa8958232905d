import { isChinese } from "../../language";
/** What a being writes into the phone in one go. */
export interface PhoneBurst {
  /** In order; "sticker" sends one of the being's own. */
  bubbles: string[];
  /** Shown while it makes up its mind. */
  murmur?: string;
  /** Milliseconds before each bubble; by its length when absent. */
  pace?: number;
}

const chinese: PhoneBurst[] = [
  { bubbles: ["哈哈哈", "你等一下", "我先把猫从键盘上抱走"] },
  { bubbles: ["嗯嗯，我在听", "然后呢？"], murmur: "先别急着给建议" },
  { bubbles: ["这个好！", "sticker"] },
  { bubbles: ["我刚刚也在想这件事", "要不周末一起试试？"], murmur: "要不要说呢……" },
];

const english: PhoneBurst[] = [
  { bubbles: ["ha, wait", "let me find the right words", "okay: yes."] },
  { bubbles: ["I'm here", "go on?"], murmur: "listen first" },
  { bubbles: ["love that", "sticker"] },
  { bubbles: ["was just thinking about the same thing", "want to try it this weekend?"], murmur: "should I ask…" },
];

/** The same message gets the same answer, in the language of `talk`: a picture or a sticker has none of its own. */
export function phoneAnswerTo(text: string, talk = text): PhoneBurst {
  const answers = isChinese(talk) ? chinese : english;
  return answers[[...text].length % answers.length]!;
}
