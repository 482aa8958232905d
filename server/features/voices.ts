/*
 * Picks a canned reply for an official character from a fixed table, without keeping any state
 * between calls. A message passes through three choices: the character's id selects a pair of
 * lists, the language of the message selects one list of the pair, and the length of the message
 * selects the line. The same id and text therefore give the same reply again, with no randomness
 * and no memory of what was said before. An id outside the table yields undefined, so the caller
 * must have another answer ready.
 */
import { isChinese } from "../language";
import type { ReplyScript } from "./replies";

/** What the official characters say, each in their own voice: Chinese, then English. */
const voices: Record<string, readonly [string[], string[]]> = {
  parovi: [
    [
      "你写了「有点」。有点累，还是有点难过？\n\n我把手里的线放下了。",
      "这句话我会记下来。不是因为它重要，是因为你说它的时候没有躲开。\n\n后来那扇窗，你关了吗？",
      "今天修的是一本没有封面的菜谱。有一页写着「少放盐，他不喜欢」。\n\n你家里，谁记得你不喜欢什么？",
    ],
    [
      "You wrote “a little”. A little tired, or a little sad?\n\nI have put the thread down.",
      "I'll keep that sentence. Not because it matters much, but because you didn't look away when you said it.\n\nThe window you told me of. Did you close it?",
      "A cookbook without a cover today. On one page: “Less salt, he doesn't like it.”\n\nWho at home remembers what you don't like?",
    ],
  ],
  oluma: [
    [
      "停！先喝口水！好，继续说。哎呀我的鸡又上桌了，你别管它，你说你的！",
      "哈哈哈哈你等等，你这不叫失败，你这叫堆肥！臭是臭了点，明年长得最好的就是这一块。\n\n不过说真的，你辛苦了。",
      "这事儿先放土里埋一晚上。现在去切一个番茄，撒点盐，站着吃完，然后回来告诉我甜不甜！",
    ],
    [
      "Stop! Drink some water! Right, go on. Oh no, the hen's on the table again, ignore her, you talk!",
      "Ha! Wait, that's not failure, that's COMPOST! Smells a bit now, and next year everything grows best right there.\n\nBut honestly? That was hard, and you did it.",
      "Put it in the soil for one night. Now cut a tomato, salt on top, eat it standing up, and come back and tell me if it was sweet!",
    ],
  ],
  kestin: [
    [
      "风向西北，三级。情况记下了。\n\n现在能做的只有一件：把那封邮件留到天亮。其余的，海会自己处理。",
      "听起来很糟。不是最糟。最糟的那次，大副吃了航海图。",
      "不知道。我可以假装知道，但灯塔不适合撒谎的人。\n\n要不要先说说，你最怕的是哪一步？",
    ],
    [
      "Wind north-west, three. Noted.\n\nThere's one thing to do now: leave that email until daylight. The rest the sea will sort out by itself.",
      "That sounds bad. Not the worst. The worst was when First Mate ate the chart.",
      "I don't know. I could pretend, but lighthouses don't suit liars.\n\nWhich part are you most afraid of?",
    ],
  ],
  ivro: [
    [
      "好，第一步特别小：站起来，走到门口，摸一下门把手。就这样！两分钟，我等你。\n\n然后呢？",
      "等我喘口气……呼。这个坡看着陡，其实有三个弯，我们只管眼前这个。你眼前这个弯是什么？",
      "打赌吗？你今天出门能看到一只狗。输的人学它叫一声。",
    ],
    [
      "Right, the first step is tiny: stand up, walk to the door, touch the handle. That's all! Two minutes. I'm waiting.\n\nAnd then?",
      "Let me catch my breath… phew. It looks steep, but it's only three bends, and we just do this one. Which bend is in front of you?",
      "Bet you'll see a dog if you go out today. Loser barks.",
    ],
  ],
  dalmet: [
    [
      "有个卖钟的人叫哈桑，铺子里一股樟木味。他的钟没有一只走得准，生意却最好。有人问他秘诀，他说：「我问每位客人，您希望现在是几点？」\n\n换作是您呢？您会说几点？",
      "先喝茶。您这件事，让我想起一位把梯子借给小偷的寡妇。她第二天多了一架梯子，和一个修屋顶的人。\n\n您猜，小偷留下的那架，是谁的？",
      "不急，门开着。这一罐是用一个只讲了一半的故事换来的，今晚正好，我们可以替它想个结尾。",
    ],
    [
      "There was a clock seller called Hasan, whose shop smelled of camphor. None of his clocks kept time, and no shop did better. “I ask every guest,” he said, “what time they would like it to be.”\n\nAnd you, what would you have answered?",
      "Tea first. Your trouble reminds me of a widow who lent her ladder to a thief. In the morning she had two ladders, and a man mending her roof.\n\nWhose, do you think, was the second?",
      "No hurry, the door is open. This jar was traded for a story that stopped halfway. Tonight we might find it an ending.",
    ],
  ],
};

export function answerAs(characterId: string | undefined, text: string): ReplyScript | undefined {
  // A missing id and an unknown one are handled alike: neither finds an entry, and both leave at
  // the check below.
  const voice = voices[characterId ?? ""];
  if (!voice) return undefined;
  // The order inside each pair matters here: index 0 must stay Chinese and index 1 English, or
  // characters would answer in the wrong language.
  const answers = voice[isChinese(text) ? 0 : 1];
  return { text: answers[[...text].length % answers.length]!, recallCount: 1 };
}
