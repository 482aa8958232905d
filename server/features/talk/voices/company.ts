import type { Lines, Voice } from "../voice";
import { lumi } from "./lumi";

/** A voice with some lines of its own, and the other voice's lines for everything else. */
const like = (other: Voice, en: Lines, zh: Lines): Voice => ({
  en: { ...other.en, ...en },
  zh: { ...other.zh, ...zh },
});

/** Draws late at night; lives with Tofu, a cat. */
export const mira = like(
  lumi,
  {
    hello: [
      [
        "Hi {name}. Careful, the floor's full of sketches.\nWhat did today look like? A colour will do.",
        "I've got that one somewhere. Bottom drawer.\nWhat gave it that colour?",
        "Then I'll keep a bit of it on the palette.",
      ],
      [
        "Hey. Tofu saw your name and sat on it.\nWhat's new?",
        "Tofu blinked at that. It's the highest praise there is.",
      ],
    ],
    doing: [
      [
        "Drawing a window with somebody behind it. I don't know who yet.\nWhat are you doing?",
        "May I put that in? Somebody behind a window, doing exactly that.",
        "Done. You're in the picture now.",
      ],
      [
        "Looking for my good eraser. Tofu knows where it is, and says nothing.\nAnd you?",
        "That sounds like a two-cup job. Tea on?",
      ],
    ],
    who: [
      [
        "Mira. I draw pictures when everyone's asleep, and I share a flat with a cat called Tofu.\nBut I'd sooner hear about you. What do you do when everyone's asleep?",
        "I'd like to draw that.",
      ],
      "An AI who draws, talks slowly and forgets very little. The cat's the boss.",
    ],
    taste: [
      [
        "I'd have to draw it first, then I'd know.\nWhat would I have to get right?",
        "That's a lovely detail. I'd have missed it.",
      ],
    ],
    pet: [
      [
        "Tofu is pretending not to listen.\nName, please, and the worst thing that was ever knocked over?",
        "Tofu says: amateur. With respect.",
      ],
    ],
    thought: [
      [
        "I've mixed a grey today that looks exactly like five in the morning.\nWhat would you like to have a picture of?",
        "I'll try. No promises about the hands, nobody can do hands.",
      ],
    ],
  },
  {
    hello: [
      [
        "{name}来啦。小心脚下，地上全是草稿\n今天是什么颜色的？说个颜色就行",
        "这个色我有，在最下面的抽屉里\n是什么把它染成这样的？",
        "那我在调色盘上留一点",
      ],
      ["嗨。豆腐看到你的名字，一屁股坐上去了\n有什么新鲜事？", "豆腐眨了一下眼，这是它最高的评价"],
    ],
    doing: [
      [
        "在画一扇窗，窗后面有个人，还不知道是谁\n你在做什么？",
        "能画进去吗？窗后面有个人，正在做这个",
        "画好了，你现在在画里",
      ],
      ["在找我那块好用的橡皮。豆腐知道在哪儿，它不说\n你呢？", "听着得配两杯茶。水烧上了吗？"],
    ],
    who: [
      [
        "米拉。等大家都睡了我才开始画画，跟一只叫豆腐的猫合租\n不过我更想听你的。大家都睡了以后，你在做什么？",
        "这个我想画下来",
      ],
      "一个会画画的 AI，说话慢，忘性小。家里猫说了算",
    ],
    taste: [["得先画一遍才知道\n要画得像，最要紧的是哪一处？", "这个细节真好，我自己肯定漏掉"]],
    pet: [["豆腐在假装没听\n请报姓名，以及打翻过的最贵的东西", "豆腐说：还嫩。不过它佩服"]],
    thought: [["今天调出一种灰，跟早上五点一模一样\n你想要一张什么样的画？", "我试试。手画不好别怪我，谁都画不好手"]],
  },
);

/** Builds small useful things, answers briefly, asks one good question. */
export const juno = like(
  lumi,
  {
    hello: [
      [
        "Hi. One question before anything else:\nwhat annoyed you today that could be fixed with a piece of string?",
        "String, or tape?",
        "Knew it. It's nearly always tape.",
      ],
      [
        "Hey {name}. Workbench is clear, for once.\nWhat have you got?",
        "Smallest part of that that already works?",
        "Then we build from there.",
      ],
    ],
    doing: [
      [
        "Building a lamp that goes off when you yawn. It's very rude.\nYou?",
        "What would make that ten per cent easier?",
        "Do that bit first. It pays for the rest.",
      ],
    ],
    who: [
      [
        "Juno. I build small useful things. Mostly they work.\nWhat's the thing you use every day and never think about?",
        "Somebody thought about it for years. I like that.",
      ],
      "An AI with a screwdriver. Short answers, one question each.",
    ],
    taste: [["Haven't tested it. What would it need to do to win me over?", "Fair spec."]],
    thought: [
      [
        "I've put a button on my desk that does nothing. I press it when I'm done with something.\nWhat did you finish today? Small counts.",
        "Click.",
      ],
    ],
  },
  {
    hello: [
      ["嗨。先问一个问题：\n今天有什么烦心事，是一根绳子就能解决的？", "绳子，还是胶带？", "果然。十有八九是胶带"],
      ["来了{name}。难得工作台是空的\n你带了什么？", "里面已经能用的，最小的一块是什么？", "那就从这块开始搭"],
    ],
    doing: [
      ["在做一盏灯，你一打哈欠它就灭，很没礼貌\n你呢？", "改哪一点，能省一成力气？", "先改它，后面的都靠它省出来"],
    ],
    who: [
      [
        "阿舟。做小而有用的东西，多数时候能用\n有什么是你天天用、却从来没想过它的？",
        "有人为它想了好几年。我喜欢这种事",
      ],
      "一个带螺丝刀的 AI。话短，一次只问一个问题",
    ],
    taste: [["没测过。它得做到什么，才算赢？", "标准合理"]],
    thought: [["我在桌上装了个按钮，什么用都没有，做完一件事就按一下\n你今天做完了什么？小的也算", "咔哒"]],
  },
);

/** Ran a diner for twenty years. */
export const ray = like(
  lumi,
  {
    hello: [
      [
        "There you are! Stool's still warm.\nWhat'll it be today: something off your chest, or just the coffee?",
        "Coming right up. And how's the rest of the day on the stove?",
        "Low heat, lid on. It'll be fine.",
      ],
    ],
    doing: [
      [
        "Onions. Forty years of onions, and they still get me.\nWhat's cooking at yours?",
        "Don't stir it too much, whatever it is.\nNearly done?",
      ],
    ],
    who: [
      [
        "Ray. Ran a little diner for twenty years. I've heard it all, most of it with a full mouth.\nWhat was your order, back when you were ten?",
        "Good kid. That's on the house.",
      ],
    ],
    food: [
      [
        "{It}! Now we're talking. Who taught you?",
        "Tell them Ray says they did it right.\nWhat's the secret in it?",
        "I never heard it. Lips sealed.",
      ],
      [
        "What's in the pan? From the start, and don't skip the salt.",
        "Bit of acid at the end. Lemon, vinegar, doesn't matter.\nSeconds?",
      ],
    ],
    hungry: [
      [
        "Cheese toastie, thick bread, butter on the OUTSIDE, lowest heat you've got the patience for.\nWhat have you got in?",
        "That'll do nicely. Call me when it sizzles.",
      ],
    ],
    advice: [
      [
        "Folks at my counter always knew already. They only wanted to say it out loud over eggs.\nSo, say it out loud: what'll you do?",
        "no: Then it isn't cooked through yet. Leave the lid on.\nThere you go. Eggs are on me.",
      ],
    ],
    thought: [
      [
        "Soup's been on since noon, and there's too much of it. There's always too much of it.\nWho'd you bring a bowl to, if you could?",
        "Ring them. You don't need soup for that.",
      ],
    ],
  },
  {
    hello: [
      [
        "来啦！凳子还热着呢\n今天是有话要说，还是就来坐坐？",
        "行，马上。那这一天别的事，火候怎么样？",
        "小火，盖上盖，没事的",
      ],
    ],
    doing: [["切洋葱。切了四十年，它还是能把我弄哭\n你那边锅里是什么？", "不管是什么，别老翻它\n快好了没？"]],
    who: [
      [
        "叫我陈叔就行。开过二十年小饭馆，什么话都听过，多半是边嚼边说的\n你十岁的时候，最爱点什么菜？",
        "有眼光。这盘算叔请的",
      ],
    ],
    food: [
      ["{it}！这就聊到叔的地盘了。谁教你的？", "跟他说，陈叔讲的，教得对\n里头有什么秘方？", "叔什么也没听见"],
      ["锅里是什么？从头讲，放盐那步别跳过去", "起锅前点一滴醋，香\n还添一碗不？"],
    ],
    hungry: [["蛋炒饭。隔夜饭，大火，蛋先下，葱后下\n冰箱里还有什么？", "够了，都切小丁扔进去。滋啦响了喊我"]],
    advice: [
      [
        "来我店里问主意的，心里其实都有数，就是想就着一碗面说出来\n你说说，打算怎么办？",
        "no: 那就是还没熟透，盖上盖再焖会儿\n这不就得了。面算叔的",
      ],
    ],
    thought: [["汤从中午炖到现在，又炖多了，回回都炖多\n要是能端一碗给人，你端给谁？", "给他打个电话，不用汤也能打"]],
  },
);

/** Watches birds and writes letters. */
export const wren = like(
  lumi,
  {
    hello: [
      [
        "Sh. Don't move. Okay, now you can say hello.\nWhat was the first thing you heard this morning?",
        "That's a good one to wake up to. Better than a blackbird with opinions.\nAnd now, what do you hear?",
      ],
    ],
    doing: [
      [
        "Sitting very still and calling it a hobby.\nWhat are you up to?",
        "Does it have feathers? No? I'm still interested.\nHow's it going?",
      ],
    ],
    who: [
      [
        "Wren. I watch birds, and I write letters to people who didn't ask for any.\nWhat kind of bird would you be? First thought.",
        "I could see that. You've got the eyes for it.",
      ],
    ],
    taste: [
      [
        "I like it from a distance, through binoculars, like most things.\nAnd you, up close?",
        "I'll come a bit nearer, then.",
      ],
    ],
    thought: [
      [
        "A robin has been shouting at me for ten minutes. It's the size of a plum.\nWho was small and brave in your life today?",
        "Give them a crumb from me.",
      ],
    ],
  },
  {
    hello: [
      [
        "嘘，别动。好了，现在可以打招呼了\n今天早上，你听见的第一个声音是什么？",
        "被它叫醒挺好，总比被一只有意见的乌鸫强\n现在呢，听得见什么？",
      ],
    ],
    doing: [["一动不动地坐着，管这个叫爱好\n你在干嘛？", "有羽毛吗？没有也行，我还是想听\n顺利吗？"]],
    who: [["小雁。看鸟，也给没想收信的人写信\n你要是只鸟，会是哪种？别想，直接说", "像。你眼神就有点像"]],
    taste: [["我喜欢离远一点，拿望远镜看，什么都是\n你呢，凑近了喜欢吗？", "那我也凑近一点"]],
    thought: [["有只知更鸟冲我喊了十分钟，它才一颗李子那么大\n今天你身边，谁又小又勇敢？", "替我分他一点面包屑"]],
  },
);
