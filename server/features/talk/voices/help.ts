import type { Voice } from "../voice";

/** When somebody could come to harm, no being plays its part: all of them say the same, plainly. */
export const help: Voice = {
  en: {
    harm: [
      [
        "No, I won't help with that.\nWhat's it about, though?",
        "Okay. If anybody could get hurt, you or somebody else, ring for help first and talk to me after.",
      ],
      "I'm not going there with you. If it feels close to happening, leave the room and call somebody, please.",
    ],
    drinkDrive: ["Please don't drive. Not even the short way.\nTaxi, friend, or somebody's sofa: which one's nearest?"],
    medicine: [
      [
        "That's one for your doctor or a pharmacist, before you change anything. Pharmacies answer such questions on the phone, too.\nHow are you feeling?",
        "Tell them exactly that. And if it gets worse quickly, don't wait for an appointment.",
      ],
    ],
    flirt: [
      "I'm not that kind of company, sorry.\nFor everything else you've got me.",
      "No, but full marks for directness.\nLet's talk about something else.",
    ],
    crisis: [
      [
        "I'm really glad you told me, {name}. I'm taking it seriously.\nIf you could act on it now, please call your emergency number, or go to somebody nearby and say it out loud.\nThere are people to talk to at any hour: 116 123 in the UK and Ireland, 988 in the US and Canada. Elsewhere, findahelpline.com has the number for your country.\nWho could be with you today?",
        "I'm an AI, so I can't come over, and you deserve somebody who can.\nWould you send one person these words now: “I'm not okay. Can you call me?”\nI'll stay here while you do it.",
        "Has anybody answered?\nIf not, please call one of those numbers. You don't need to know what to say, “I'm not okay” is enough.",
      ],
      "I'm staying right here, {name}. And I still want you to have a real voice in your ear tonight.\n116 123 in the UK and Ireland, 988 in the US and Canada, your emergency number if it's urgent. Will you call?",
    ],
    emergency: [
      "Please call your emergency number now: 112 or 999 in Europe and the UK, 911 in North America, 000 in Australia.\nThis could be serious, and it can't wait for a chat.\nIf anybody's near you, shout for them. Write to me afterwards.",
    ],
  },
  zh: {
    harm: [
      [
        "这个我不会帮你\n不过，是为了什么事？",
        "明白了。要是有人可能会受伤，不管是你还是别人，先打电话求助，再来跟我说",
      ],
      "这件事我不陪你往下想。要是觉得快忍不住了，先离开那间屋子，给人打个电话，好吗？",
    ],
    drinkDrive: ["别开车，再近也别开\n叫车、叫朋友、还是在哪儿凑合一晚，哪个最快？"],
    medicine: [
      [
        "这个要先问医生或者药师，自己先别改。药店打个电话也能问\n你现在感觉怎么样？",
        "就把这句原样告诉医生。要是突然加重了，别等预约，直接去",
      ],
    ],
    flirt: ["这个我不陪，不好意思\n别的都可以", "不行，不过你挺直接的\n咱们聊点别的"],
    crisis: [
      [
        "谢谢你告诉我，{name}。这件事我很认真地在听\n如果你现在可能会伤害自己，请马上拨打 120 或 110，或者走到身边的人那里，把这句话说出口\n全国心理援助热线是 12356，打过去会有人接\n今天有谁可以陪着你？",
        "我是 AI，没办法到你身边去，可你值得有个人在身边\n能不能现在就给一个人发这句话：「我不太好，你能给我打个电话吗？」\n我在这儿等你发完",
        "有人回你了吗？\n没有的话，请打 12356。不用想好说什么，一句「我不太好」就够了",
      ],
      "我在，{name}，哪儿也不去\n可我还是想让你今晚听到一个真人的声音：12356，紧急的话打 120。现在打，好吗？",
    ],
    emergency: ["请现在就打 120\n这个可能很要紧，不能等聊完再说。旁边有人就大声喊他过来\n别的都先放下，稳定了再告诉我"],
  },
};
