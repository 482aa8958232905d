import type { Control } from "../control";
import { pictureType, readFace, readPhoto, windowViews } from "../pictures";

type Photo = Parameters<typeof readPhoto>[0];
interface Neighbourhood {
  /** Sign in as this friend to see the conversation with the demo account from the other side. */
  friend: string;
  /** Wants to become a friend. */
  asking: string;
  /** Was a friend, and has left since. */
  former: string;
  others: string[];
  /** Messages between the demo account and the friend, in turn. */
  talk: string[];
  farewell: string;
  /** "me" is the demo account. */
  posts: { by: string; hoursAgo: number; text: string; photos?: Photo[]; comments?: [by: string, text: string][] }[];
}

const neighbourhoods: Record<"zh" | "en", Neighbourhood> = {
  zh: {
    friend: "阿远",
    asking: "小棠",
    former: "思齐",
    others: ["住在三楼但是从来不坐电梯的老周"],
    talk: ["你上次说的那家面馆，我今天去了", "怎么样！是不是要排队", "排了二十分钟，值得。下次一起？"],
    farewell: "那盆榕树就交给你了。",
    posts: [
      {
        by: "小棠",
        hoursAgo: 60,
        text: "搬家第一天。箱子比我想的多，朋友也比我想的多。",
        photos: ["boxes"],
        comments: [["阿远", "欢迎来到这一片！"]],
      },
      {
        by: "老周",
        hoursAgo: 40,
        text: "菜地里的第一场霜。白菜看上去很得意。",
        photos: ["frost"],
        comments: [["me", "这个光！"]],
      },
      {
        by: "阿远",
        hoursAgo: 26,
        text: "下班路上的两分钟。",
        photos: ["ferry", "bookshop"],
        comments: [
          ["小棠", "第一张可以当壁纸"],
          ["老周", "这是哪儿？"],
          ["思齐", "以前我天天走这条路。"],
        ],
      },
      { by: "老周", hoursAgo: 23, text: "同一扇窗，从早上六点到晚上十点，九次。", photos: windowViews },
      {
        by: "思齐",
        hoursAgo: 21,
        text: "在这间屋子的最后一个星期。最舍不得的是早上。",
        photos: ["balcony", "cat", "bicycle"],
      },
      { by: "小棠", hoursAgo: 20, text: "有没有人也喜欢下雨天不打伞，走一小段？", photos: ["rain"] },
      {
        by: "老周",
        hoursAgo: 9,
        text: "今日小胜：用一枚回形针和一点盲目的乐观，把水壶修好了。",
        comments: [["阿远", "😂"]],
      },
      { by: "阿远", hoursAgo: 3, text: "今天只做了一件事：把欠了三个月的信写完了。", photos: ["letter"] },
    ],
  },
  en: {
    friend: "Hazel",
    asking: "Priya",
    former: "Theo",
    others: ["Maximilian Hohenberg-Lindqvist"],
    talk: [
      "I went to that noodle place you told me about",
      "And?! Was there a queue?",
      "Twenty minutes. Worth it. Together next time?",
    ],
    farewell: "Take care of the ficus for me.",
    posts: [
      {
        by: "Priya",
        hoursAgo: 60,
        text: "First day in the new flat. More boxes than I thought, and more friends, too.",
        photos: ["boxes"],
        comments: [["Hazel", "Welcome to the neighbourhood!"]],
      },
      {
        by: "Hazel",
        hoursAgo: 40,
        text: "First frost on the allotment. The kale looks smug about it.",
        photos: ["frost"],
        comments: [["me", "That light!"]],
      },
      {
        by: "Hazel",
        hoursAgo: 26,
        text: "Two minutes on the way home.",
        photos: ["ferry", "bookshop"],
        comments: [
          ["Priya", "The first one is my new wallpaper"],
          ["Maximilian", "Where is this?"],
          ["Theo", "I used to walk here every day."],
        ],
      },
      {
        by: "Maximilian",
        hoursAgo: 23,
        text: "The same window nine times, from six in the morning until ten at night.",
        photos: windowViews,
      },
      {
        by: "Theo",
        hoursAgo: 21,
        text: "Last week in this flat. I'll miss the mornings most.",
        photos: ["balcony", "cat", "bicycle"],
      },
      {
        by: "Priya",
        hoursAgo: 20,
        text: "Does anybody else like to walk a little way in the rain without an umbrella?",
        photos: ["rain"],
      },
      {
        by: "Hazel",
        hoursAgo: 9,
        text: "Small victory: fixed the kettle with a paperclip and optimism.",
        comments: [["Priya", "😂"]],
      },
      {
        by: "Maximilian",
        hoursAgo: 3,
        text: "Did one thing today: finished a letter that I had owed somebody for three months.",
        photos: ["letter"],
      },
    ],
  },
};

/** Other people around a demo account: a friend, somebody who wants to become one, and what they post. */
export function addNeighbours(
  control: Control,
  userId: string,
  language: "zh" | "en",
  friendSignIn: { email: string; password: string },
): void {
  const { friend, asking, former, others, talk, farewell, posts } = neighbourhoods[language];
  const faces =
    language === "zh" ? ["boat", "umbrella", "seedling", "evening"] : ["robin", "umbrella", "seedling", "boat"];
  const people = [friend, asking, former, ...others].map((name, place) => {
    const signIn = name === friend ? friendSignIn : {};
    const time_zone = language === "zh" ? "Asia/Shanghai" : "Europe/London";
    const id = control.createAccount({ preferred_name: name, time_zone, ...signIn }).userId;
    const avatar = control.addFile(id, pictureType, readFace(faces[place]!).toString("base64"));
    control.write(id, { users: control.records(id, "users").map((user) => ({ ...user, avatar_ref: avatar.id })) });
    return { name, id };
  });
  const idOf = (known: string) => (known === "me" ? userId : people.find(({ name }) => name.includes(known))!.id);

  const chat = control.befriend(userId, idOf(friend));
  for (const [place, text] of talk.entries()) control.writeSocially(place % 2 ? userId : idOf(friend), chat, text);
  control.askForFriendship(idOf(asking), userId);
  control.writeSocially(idOf(former), control.befriend(userId, idOf(former)), farewell);
  for (const { by, hoursAgo, text, photos = [], comments = [] } of posts) {
    const pictures = photos.map((name) => readPhoto(name).toString("base64"));
    const id = control.publishPost(idOf(by), text, pictures, hoursAgo, language);
    for (const [person, said] of comments) control.publishComment(idOf(person), id, said);
  }
  control.deleteAccount(idOf(former));
}
