import { isolated } from "@/core/shared/text";
import { isChinese } from "../../language";
import type { CharacterCard } from "./cards";

const narrator = {
  zh: {
    character: [
      "{{char}}没有马上回答，只是把灯往你这边挪了挪。\n\n“慢慢说，”{{char}}轻声道，“夜还长。”",
      "*窗外的风停了一瞬。*\n\n{{char}}看着你，像是在等这句话等了很久。“那么，我们就从这里开始。”",
      "“你确定吗？”{{char}}笑了笑，已经转身推开了门，“跟紧我。”",
    ],
    user: ["我点点头，跟了上去。“你刚才说的那件事，是真的吗？”", "我深吸一口气，把手放在门上。“那就一起进去。”"],
  },
  en: {
    character: [
      '{{char}} doesn\'t answer at once, but moves the lamp a little toward you.\n\n"Take your time," {{char}} says. "The night is long."',
      '*Outside, the wind holds its breath.*\n\n{{char}} looks at you as if this were a sentence long awaited. "Then this is where we begin."',
      '"Are you sure?" {{char}} smiles, one hand already on the door. "Stay close."',
    ],
    user: [
      'I nod and follow. "What you said earlier. Was it true?"',
      'I take a breath and put my hand on the door. "Together, then."',
    ],
  },
};

const SPEAKER = /^(\{\{char\}\}|<BOT>|\{\{user\}\}|<USER>):\s*/im;

/** One speaker's lines in the card's example scenes, in which the author shows how both speak. */
function exampleLines(card: CharacterCard, speaker: "character" | "user"): string[] {
  const marker = speaker === "character" ? /char|bot/i : /user/i;
  const parts = card.mes_example.replace(/^<START>\s*$/gim, "").split(SPEAKER);
  // The split leaves each speaker before their words.
  return parts.flatMap((part, place) =>
    place % 2 === 0 && marker.test(parts[place - 1] ?? "") && part.trim() ? [part.trim()] : [],
  );
}

/** The next line, in the voice that the card gives. This server has no language model: it plays from the examples. */
export function nextLine(card: CharacterCard, speaker: "character" | "user", turn: number): string {
  const examples = exampleLines(card, speaker);
  const lines =
    examples.length > 0 ? examples : narrator[isChinese(card.first_mes + card.description) ? "zh" : "en"][speaker];
  return lines[turn % lines.length]!;
}

/** Cards leave places for both names, in the first format as "<BOT>" and "<USER>". */
export function withNames(text: string, character: string, user: string): string {
  return text
    .replace(/\{\{char\}\}|<BOT>/gi, () => isolated(character))
    .replace(/\{\{user\}\}|<USER>/gi, () => isolated(user));
}
