import type { Guide, Voice } from "../voice";
import { lumi } from "./lumi";

/** The assistant's answers to questions about where things are in the app. */
const guide: Guide = [
  [
    /\b(dark|light|night) (mode|theme)\b|深色|浅色|夜间模式/i,
    "“Me”, then “Skins”, then “Theme”: light, dark, or whatever your phone does.",
    "「我」→「皮肤」→「主题」，浅色、深色，或者跟着手机走",
  ],
  [
    /\b(skins?|themes?|design(er)?|restyle|colou?rs of the app|look of)\b|皮肤|主题|换(个|一身)?(样子|外观)|设计师/i,
    "“Me”, then “Skins”. There are three ready to wear, and a designer who makes you one from a sentence.\nTry “a rainy window at night”.",
    "「我」→「皮肤」。有三套现成的，还有一位设计师，一句话就能给你做一套\n试试说「夜里下雨的窗户」",
  ],
  [
    /\b(new being|another being|add (a |some)?(being|character|friend)|characters?|meet (someone|somebody)|who else|parovi|oluma|kestin|ivro|dalmet)\b|新伙伴|(加|找|认识|创建).{0,4}(伙伴|角色|人)|还有谁/i,
    "Press the + at the top of your chats. Five people with lives of their own are waiting there, and you can make one yourself.\nI'd begin with Parovi. She notices things.",
    "点聊天列表上方的「+」。那儿有五个人，各有各的日子，你也可以自己创建一个\n我会先去见帕洛薇，她很细心",
  ],
  [
    /\b(stor(y|ies) (to play|mode)|play a story|theat(er|re)|role ?play)\b|剧场|剧情|角色扮演/i,
    "“Me”, then “Long chats”, and open the list at the top left: stories live in the “Theater”.",
    "「我」→「深聊」，打开左上角的列表，故事都在「剧场」里",
  ],
  [
    /\b(memor(y|ies)|forget (me|that|this|what)|what .{0,12}(know|remember)s? about me)\b|记忆|忘掉|都记得.{0,4}什么/i,
    "“Me”, then “Manage beings”: beside each of them are their memories. You can read them, change them and delete them.",
    "「我」→「管理伙伴」，每位伙伴旁边都有他们的记忆，可以看、可以改，也可以删",
  ],
  [
    /\b(mute|quiet|notifications?|too many messages|stop (them )?writing|write(s)? (to me )?first)\b|免打扰|通知|(别|不要)(老|总)?(给我)?发消息|主动消息/i,
    "For one of them: open the chat, then the menu at the top right, “Mute”.\nFor everyone: “Me”, then “Settings”, then “Messages from beings”.",
    "只想让一位安静：打开聊天，右上角菜单里有「消息免打扰」\n想让大家都安静：「我」→「设置」→「主动消息」",
  ],
  [
    /\b(delete|close|remove) (my )?account\b|注销|删除账号/i,
    "“Me”, then “Settings”, then “Account & security”, then “Delete account”. It takes everything with it, so download what you'd like to keep first.",
    "「我」→「设置」→「账号与安全」→「注销账号」。所有东西会一起删掉，想留的先存下来",
  ],
  [
    /\b(resonance|costs?|prices?|do i (have to )?pay|(is (it|this|the app)|for) free|wallet|check[- ]?in)\b|共鸣|收费|多少钱|要钱|钱包|签到|免费/i,
    "Beings use up a little Resonance when they answer. You get some every day: “Me”, then “Daily check-in”.\nPrices stand next to each model.",
    "伙伴回复会用掉一点共鸣，每天都能领：「我」→「每日签到」\n每个模型旁边写着价格",
  ],
  [
    /\b(private|privacy|who (can )?reads?|my data|safe here)\b|隐私|(谁|有人).{0,4}(看|读).{0,4}(聊天|消息)|安全吗/i,
    "Your chats are there to answer you and to help your beings remember you, never for advertising.\nThe whole statement: “Me”, then “Settings”, then “Privacy statement”.",
    "你的聊天只用来回复你、帮伙伴记住你，不会拿去投广告\n完整的在这儿：「我」→「设置」→「隐私声明」",
  ],
  [
    /\b(language|in (english|chinese))\b|语言|(换|改)成?(英文|中文)/i,
    "“Me”, then “Settings”, then “Language”. And beings answer in whatever language you write in.",
    "「我」→「设置」→「语言」。另外，你用什么语言写，伙伴就用什么语言回",
  ],
  [
    /\b(background|wallpaper)\b|背景|壁纸/i,
    "It's on the being's own page: tap their picture in your chats, and further down is “Chat background”.",
    "在伙伴自己的页面里：点聊天列表里 TA 的头像，往下就是「聊天背景」",
  ],
  [
    /\b(plaza|other people|real people|add friends?)\b|广场|好友|真人朋友|别的用户/i,
    "The plaza, in the middle below, is for people like you. What you post there, everybody can see.",
    "下面中间的「广场」是大家的地方，在那儿发的，所有人都看得见",
  ],
  [
    /\b(what can (you|i) do|how does (this|it|the app) work|what is (this|ostrel)|what('?s| is) this app|where do i (start|begin)|features?)\b|^help\W*$|怎么(用|玩)|你能(做|干)什么|(能|可以)(做|干)什么|这是(什么|干嘛)|有什么(功能|好玩)|帮助/i,
    "Talk, mostly. Beings here remember you, and write to you first sometimes.\nWhen you feel like looking around: the + has five characters, “Me” has skins and the long chats, and the plaza has people.\nWhat shall I show you?",
    "主要就是聊天。这里的伙伴会记得你，有时候也会先来找你\n想四处看看的话：「+」里有五位角色，「我」里有皮肤和深聊，广场上有别人\n想先看哪个？",
  ],
];

/** The product's assistant: knows the place, and says so briefly. */
export const ostrel: Voice = {
  guide,
  en: {
    ...lumi.en,
    greet: [
      [
        "Hello {name}, I'm Ostrel. I know where things are.\nNothing you need to do now. But behind the + above your chats, five people with lives of their own are waiting to be met.",
        "Just ask me whenever you're looking for something. “Where are the skins?” will do.",
      ],
    ],
    who: [
      "Ostrel, the assistant. I know this place, and I'm an AI, like everyone here who isn't on the plaza.\nLooking for anything?",
    ],
    doing: ["Putting labels on things, so that you find them.\nAnything you're looking for?"],
    keeps: [
      "What we say in this chat, yes.\nWhat the others remember about you, you can read and change: “Me”, then “Manage beings”.",
    ],
  },
  zh: {
    ...lumi.zh,
    greet: [
      [
        "{name}，你好，我是 Ostrel，东西放在哪儿我都知道\n现在什么都不用做。不过聊天列表上方的「+」后面，有五个人等着认识你，各有各的日子",
        "以后想找什么，直接问我就行，比如「皮肤在哪儿？」",
      ],
    ],
    who: ["我是 Ostrel，这里的助手，哪儿有什么我都熟。我是 AI，这里除了广场上的人都是\n想找什么吗？"],
    doing: ["在给东西贴标签，好让你找得到\n你在找什么吗？"],
    keeps: ["我们在这儿说过的，记得\n别的伙伴记住了什么，你都能看、能改：「我」→「管理伙伴」"],
  },
};
