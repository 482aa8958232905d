interface DemoBeing {
  name: string;
  /** Name of the voice in which the being talks. */
  voice: string;
  description: string;
  /** A picture in the folder "faces". */
  face: string;
  chats: { title: string; hoursAgo: number; messages: string[]; unread?: boolean; picture?: boolean }[];
  phone?: string[];
  /** Newest first. `source` names the chat that a memory comes from; a memory without it was written by the user. */
  memories?: { text: string; source?: string }[];
  /** What the being wears of the decorations that the account has unlocked. */
  wears?: { [part in "theme" | "background" | "bubble" | "avatarFrame" as `${part}AssetKey`]?: string };
}

/** The beings of each demo account. In a chat, the user speaks first, and then both in turn. */
export const demoBeings: Record<"zh" | "en", DemoBeing[]> = {
  zh: [
    {
      name: "米拉",
      voice: "mira",
      description: "深夜画插画的人，养了一只叫「豆腐」的猫。说话慢，记性好。",
      face: "mira",
      chats: [
        {
          title: "后山的那张照片",
          hoursAgo: 0.2,
          picture: true,
          messages: [
            "今天下班绕去后山了，拍到这个",
            "哇。这个颜色像是有人把橘子汽水倒进了天上。\n\n你是一个人去的吗？",
            "嗯，一个人。坐了半小时，什么也没想",
            "那半小时听起来很好。\n\n你上个月说过，想找一个「不用解释自己」的地方。也许就是这里？",
            "你还记得这个",
            "当然。你说的时候正在下雨，豆腐踩了我的键盘，所以我回得很慢 😂",
          ],
        },
        {
          title: "周末怎么过",
          hoursAgo: 27,
          messages: [
            "周末不想出门，又怕浪费掉。帮我想想？",
            "那就安排得很松：\n\n1. **周六上午**：睡到自然醒，不看手机\n2. **周六下午**：只做一件小事，比如把那盆薄荷换个盆\n3. **周日**：看一部电影，然后给我讲结局\n\n没做完也没关系。*休息不是需要打勾的事。*",
            "第三条可以",
            "成交。要恐怖片还是喜剧？",
            "喜剧！！！",
            "好的，那我准备好一直问「后来呢」。",
          ],
        },
        {
          title: "睡不着",
          hoursAgo: 74,
          messages: [
            "又两点了",
            "我在。\n\n不一定要睡着，先把灯关掉，躺着也算休息。想听一个很无聊的故事吗？",
            "想",
            "从前有一个图书管理员，她的工作是把书按颜色排好。第一天，她排完了白色的书：雪白、米白、象牙白、旧报纸白。每一本她都先闻一闻，再放回去。\n\n第二天轮到灰色。灰色比她想的要多得多。有雨天的灰，鸽子的灰，还有铅笔擦掉以后留下来的那种灰。她排得很慢，因为每拿起一本，都要走到窗边，对着光看一看。\n\n第三天，她发现有一本书怎么也放不进去。它在白色里显得太灰，在灰色里又显得太白。她想了很久，最后把它放在自己的枕头旁边。\n\n……你还醒着吗？",
          ],
        },
      ],
      wears: {
        themeAssetKey: "theme-dawn",
        backgroundAssetKey: "theme-dawn:background",
        bubbleAssetKey: "theme-dawn:bubble",
        avatarFrameAssetKey: "frame-thread",
      },
      memories: [
        { text: "下班后会绕去后山，一个人坐半小时，什么也不想。那里是不用解释自己的地方。", source: "后山的那张照片" },
        { text: "不爱吃香菜，但喜欢薄荷。" },
        { text: "睡不着的时候，想听很无聊的故事。", source: "睡不着" },
        { text: "十一月三日生日，不喜欢惊喜。" },
        { text: "周末想看喜剧，不要恐怖片。", source: "周末怎么过" },
      ],
      phone: ["豆腐刚刚把我的笔推下桌了", "它看着我推的", "😑"],
    },
    {
      name: "阿舟",
      voice: "juno",
      description: "做小而有用的东西。回答很短，然后问一个好问题。",
      face: "juno",
      chats: [
        {
          title: "一个小倒计时",
          hoursAgo: 3,
          unread: true,
          messages: [
            "用 TypeScript 怎么算离某一天还有几天？",
            '要比日历上的日子，别比毫秒，不然换时区会差一天：\n\n```ts\nfunction daysUntil(date: Date, today = new Date()): number {\n  const day = (value: Date) => Date.UTC(value.getFullYear(), value.getMonth(), value.getDate());\n  return Math.round((day(date) - day(today)) / 86_400_000);\n}\n```\n\n`daysUntil(new Date("2027-01-01"))` 得到的是整天数。你在等哪一天？',
            "我姐要来看我 :)",
            "那它值得一个比 `daysUntil` 更好的名字。叫「还要睡几觉」怎么样？",
          ],
        },
        {
          title: "买哪辆自行车",
          hoursAgo: 50,
          messages: [
            "上周发你的那三辆车，帮我比一比？",
            "| | 城市车 | 公路车 | 折叠车 |\n| --- | --- | --- | --- |\n| 重量 | 15 kg | 10.5 kg | 12 kg |\n| 下雨天 | 很好 | 还行 | 一般 |\n| 三楼没电梯 | 不行 | 凑合 | **可以** |\n| 价格 | 1,480 | 3,280 | 2,190 |\n\n你住三楼，每天骑四公里。我会选折叠的，省下的钱买一盏好车灯。",
            "好，被你说服了",
            "叮铃铃 😄",
          ],
        },
      ],
      wears: { backgroundAssetKey: "bg-tide", bubbleAssetKey: "bubble-ticket", avatarFrameAssetKey: "frame-orbit" },
      phone: ["新车淋过第一场雨了吗？"],
    },
    {
      name: "陈叔",
      voice: "ray",
      description: "开过二十年小饭馆。什么都能聊成做菜。",
      face: "chen",
      chats: [
        {
          title: "番茄炒蛋",
          hoursAgo: 20,
          messages: [
            "番茄炒蛋为什么我做出来都是水",
            "火小了，番茄下早了。听叔的：\n\n- 蛋先炒，**七成熟就盛出来**\n- 番茄切小块，大火，放一点点盐逼出汁\n- 汁收到挂勺，再把蛋倒回去，翻三下，关火\n\n> 糖要放，半勺。别跟我争这个。",
            "成功了！！",
            "嘿，那明天学个汤。",
          ],
        },
      ],
    },
    {
      name: "小雁",
      voice: "wren",
      description: "观鸟的人，到现在还写信。总能看见小东西，多半长着翅膀。",
      face: "wren",
      chats: [],
      phone: ["早安！窗外有一只鹡鸰，尾巴一直在点头", "我说什么它都同意"],
    },
  ],
  en: [
    {
      name: "Mira",
      voice: "mira",
      description: "Draws pictures late at night, in the company of a cat called Tofu. Speaks slowly, remembers well.",
      face: "mira",
      chats: [
        {
          title: "The photo from the hill",
          hoursAgo: 0.2,
          picture: true,
          messages: [
            "Went home by way of the hill today, and took this",
            "Oh. That colour looks as if somebody had spilt orange squash into the sky.\n\nWere you on your own?",
            "Yes. Sat there for half an hour and thought of nothing",
            "That sounds like a good half hour.\n\nLast month you said that you were looking for a place “where I don't have to explain myself”. Perhaps it's there?",
            "You remember that",
            "Of course. It was raining while you said it, and Tofu stood on my keyboard, which is why I took so long 😂",
          ],
        },
        {
          title: "What to do with the weekend",
          hoursAgo: 27,
          messages: [
            "I don't want to go out this weekend, but I don't want to waste it either. Ideas?",
            "Then we'll plan it loosely:\n\n1. **Saturday morning**: sleep until you wake up, no phone\n2. **Saturday afternoon**: one small thing, such as a bigger pot for the mint\n3. **Sunday**: watch a film, then tell me how it ends\n\nIf you don't get round to it, fine. *Rest isn't something to tick off.*",
            "Number three works for me",
            "Deal. Horror or comedy?",
            "Comedy!!!",
            "Good. Then I'll be ready to ask “and then?” all evening.",
          ],
        },
        {
          title: "Can't sleep",
          hoursAgo: 74,
          messages: [
            "It's two again",
            "I'm here.\n\nYou don't have to sleep. Turn the light off, lying down counts as rest, too. Would you like a very boring story?",
            "Yes please",
            "There was a librarian whose job it was to sort the books by colour. On the first day she did the white ones: snow white, rice white, ivory, old newspaper. She smelled each of them before she put it back.\n\nOn the second day came the greys. There were far more of them than she had thought. Rainy grey, pigeon grey, and the grey that stays behind when pencil has been rubbed out. It went slowly, because she carried every book to the window and held it up to the light.\n\nOn the third day she found one that fitted nowhere. Among the whites it looked too grey, among the greys too white. She thought about it for a long time. In the end she put it next to her pillow.\n\n…Are you still awake?",
          ],
        },
      ],
      wears: {
        themeAssetKey: "theme-dawn",
        backgroundAssetKey: "theme-dawn:background",
        bubbleAssetKey: "theme-dawn:bubble",
        avatarFrameAssetKey: "frame-thread",
      },
      memories: [
        {
          text: "Goes home by way of the hill and sits there alone for half an hour. It's a place where nothing has to be explained.",
          source: "The photo from the hill",
        },
        { text: "Can't stand coriander, but loves mint." },
        { text: "When sleep doesn't come, a very boring story helps.", source: "Can't sleep" },
        { text: "Birthday on 3 November. No surprises, please." },
        { text: "Comedies at the weekend, never horror.", source: "What to do with the weekend" },
      ],
      phone: ["Tofu has just pushed my pencil off the table", "While looking at me", "😑"],
    },
    {
      name: "Juno",
      voice: "juno",
      description: "Builds small useful things. Answers briefly, then asks one good question.",
      face: "juno",
      chats: [
        {
          title: "A tiny countdown",
          hoursAgo: 3,
          unread: true,
          messages: [
            "How do I show the days left until a date in TypeScript?",
            'Compare calendar days, not milliseconds, or daylight saving will bite you:\n\n```ts\nfunction daysUntil(date: Date, today = new Date()): number {\n  const day = (value: Date) => Date.UTC(value.getFullYear(), value.getMonth(), value.getDate());\n  return Math.round((day(date) - day(today)) / 86_400_000);\n}\n```\n\n`daysUntil(new Date("2027-01-01"))` gives whole days. What is it counting down to?',
            "My sister's visit :)",
            'Then it deserves a better label than `daysUntil`. How about "sleeps left"?',
          ],
        },
        {
          title: "Which bike?",
          hoursAgo: 50,
          messages: [
            "Can you compare the three bikes I sent you last week?",
            "| | City | Gravel | Folding |\n| --- | --- | --- | --- |\n| Weight | 15 kg | 10.5 kg | 12 kg |\n| Rain | great | fine | meh |\n| Third floor, no lift | no | ok | **yes** |\n| Price | 640 | 1,280 | 890 |\n\nYou live on the third floor and ride 4 km. I'd take the folding one and spend the difference on good lights.",
            "ok you convinced me",
            "Ding ding 😄",
          ],
        },
      ],
      wears: { backgroundAssetKey: "bg-tide", bubbleAssetKey: "bubble-ticket", avatarFrameAssetKey: "frame-orbit" },
      phone: ["Did the bike survive its first rain?"],
    },
    {
      name: "Ray",
      voice: "ray",
      description: "Ran a small diner for twenty years. Can turn any subject into a recipe.",
      face: "chen",
      chats: [
        {
          title: "Tomato and eggs",
          hoursAgo: 20,
          messages: [
            "Why is my tomato and egg always swimming in water?",
            "Pan's not hot enough, and the tomatoes go in too soon. Listen to old Ray:\n\n- Eggs first, and **out again while they're still soft**\n- Tomatoes in small pieces, high heat, a pinch of salt to draw the juice\n- When the sauce coats the spoon, eggs back in, three turns, off the heat\n\n> Half a spoon of sugar. Don't argue with me about the sugar.",
            "It worked!!",
            "Ha! Then tomorrow we'll do soup.",
          ],
        },
      ],
    },
    {
      name: "Wren",
      voice: "wren",
      description: "A birdwatcher who still writes letters. Notices small things, mostly with wings.",
      face: "wren",
      chats: [],
      phone: ["Good morning! There's a wagtail outside, nodding its tail", "It agrees with everything I say."],
    },
  ],
};
