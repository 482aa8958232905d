import type { Words } from "./questionnaires/quiz";

/** The trait that each letter of a personality type stands for. */
export const traits: Record<string, Words> = {
  I: ["安静", "Quiet"],
  E: ["热闹", "Lively"],
  S: ["细心", "Attentive"],
  N: ["爱联想", "Imaginative"],
  T: ["讲道理", "Fair"],
  F: ["心软", "Soft-hearted"],
  J: ["有条理", "Tidy"],
  P: ["随性", "Easy-going"],
};

/** Questions for each pair of letters. Each has two answers, and the first one speaks for the first letter. */
export const typeQuestions: { letters: string; poles: [Words, Words][] }[] = [
  {
    letters: "IE",
    poles: [
      [
        ["一个人待着会恢复精神", "Time alone restores me"],
        ["和人在一起会恢复精神", "Company restores me"],
      ],
      [
        ["先想好再说", "I think, then speak"],
        ["边说边想", "I think by speaking"],
      ],
      [
        ["喜欢两个人慢慢聊", "I like a long talk for two"],
        ["喜欢一群人热闹", "I like a lively crowd"],
      ],
      [
        ["等别人先开口", "I wait for others to begin"],
        ["先去打招呼", "I say hello first"],
      ],
      [
        ["心事留给自己", "I keep things to myself"],
        ["心事马上分享", "I share things at once"],
      ],
      [
        ["安静的夜晚", "A quiet evening"],
        ["临时的聚会", "A sudden party"],
      ],
    ],
  },
  {
    letters: "SN",
    poles: [
      [
        ["看见细节", "I see the details"],
        ["看见联系", "I see connections"],
      ],
      [
        ["相信试过的办法", "I trust what has worked"],
        ["想试新的办法", "I want to try something new"],
      ],
      [
        ["讲发生了什么", "I tell what happened"],
        ["讲这意味着什么", "I tell what it means"],
      ],
      [
        ["活在今天", "I live in today"],
        ["总在想以后", "I think of what could be"],
      ],
      [
        ["喜欢清楚的说明", "I like clear directions"],
        ["喜欢自己摸索", "I like to find my own way"],
      ],
      [
        ["记得味道和颜色", "I remember tastes and colours"],
        ["记得当时的想法", "I remember what I thought"],
      ],
    ],
  },
  {
    letters: "TF",
    poles: [
      [
        ["先问对不对", "First I ask if it's right"],
        ["先问疼不疼", "First I ask if it hurts"],
      ],
      [
        ["给一个办法", "I offer a solution"],
        ["给一个拥抱", "I offer a hug"],
      ],
      [
        ["直说更好", "Saying it plainly is kind"],
        ["说得温柔更好", "Saying it gently is better"],
      ],
      [
        ["公平最重要", "Fairness matters most"],
        ["体谅最重要", "Understanding matters most"],
      ],
      [
        ["争论很有趣", "An argument is fun"],
        ["争论很累", "An argument is tiring"],
      ],
      [
        ["用理由说服我", "Reasons convince me"],
        ["用真心打动我", "Sincerity moves me"],
      ],
    ],
  },
  {
    letters: "JP",
    poles: [
      [
        ["先列清单", "I make a list first"],
        ["先开始再说", "I just begin"],
      ],
      [
        ["提前到", "I arrive early"],
        ["刚好到", "I arrive just in time"],
      ],
      [
        ["定好了就不改", "Once settled, it stays"],
        ["随时可以改", "It can always change"],
      ],
      [
        ["做完再玩", "Work, then play"],
        ["边玩边做", "Play while working"],
      ],
      [
        ["桌面整齐", "A tidy desk"],
        ["桌上什么都有", "A desk with everything on it"],
      ],
      [
        ["喜欢计划好的旅行", "I like a planned trip"],
        ["喜欢迷路", "I like getting lost"],
      ],
    ],
  },
];
