interface DemoBeing {
  name: string;
  description: string;
  /** A picture in the folder "faces". */
  face: string;
  chats: { title: string; hoursAgo: number; messages: string[]; unread?: boolean; picture?: boolean }[];
  phone?: string[];
  /** Newest first; with the chat that it comes from, or written by the person. */
  memories?: { text: string; source?: string }[];
  /** What the being wears of the account's growth. */
  wears?: { [part in "theme" | "background" | "bubble" | "avatarFrame" as `${part}AssetKey`]?: string };
}

/** The demo account's beings. In a chat, the person speaks first and then both in turn. */
export const demoBeings: DemoBeing[] = [
  {
    name: "米拉",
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
    name: "Juno",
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
    name: "陈叔",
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
    name: "Wren",
    description: "A birdwatcher who writes letters. Mixes English and 中文 the way friends do.",
    face: "wren",
    chats: [],
    phone: ["早安！窗外有一只 wagtail，尾巴一直在点头", "It agrees with everything I say."],
  },
];
