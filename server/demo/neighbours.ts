import type { Control } from "../control";
import { pictureType, readFace, readPhoto, windowViews } from "../pictures";

/** Whoever signs in as the second of them meets the demo account from the other side. */
export const neighbourSignIn = { email: "yuan@ostrel.local", password: "ostrel-demo" };

/** Other people around the demo account: a friend, somebody who wants to become one, and what they post. */
export function addNeighbours(control: Control, userId: string): void {
  const add = (name: string, face: string, signIn = {}) => {
    const person = control.createAccount({ preferred_name: name, time_zone: "Asia/Shanghai", ...signIn }).userId;
    const avatar = control.addFile(person, pictureType, readFace(face).toString("base64"));
    control.write(person, {
      users: control.records(person, "users").map((user) => ({ ...user, avatar_ref: avatar.id })),
    });
    return person;
  };
  const yuan = add("阿远", "boat", neighbourSignIn);
  const hazel = add("Hazel", "robin");
  const tang = add("小棠", "umbrella");
  const max = add("Maximiliane Hohenberg-Lindqvist", "evening");
  const formerFriend = add("Theo", "seedling");

  const chat = control.befriend(userId, yuan);
  control.writeSocially(yuan, chat, "你上次说的那家面馆，我今天去了");
  control.writeSocially(userId, chat, "怎么样！是不是要排队");
  control.writeSocially(yuan, chat, "排了二十分钟，值得。下次一起？");
  control.askForFriendship(hazel, userId);
  control.writeSocially(formerFriend, control.befriend(userId, formerFriend), "Take care of the ficus for me.");

  const posts: [
    author: string,
    hoursAgo: number,
    text: string,
    photos: Parameters<typeof readPhoto>[0][],
    comments: [string, string][],
  ][] = [
    [tang, 60, "搬家第一天。箱子比我想的多，朋友也比我想的多。", ["boxes"], [[yuan, "欢迎来到这一片！"]]],
    [hazel, 40, "First frost on the allotment. The kale looks smug about it.", ["frost"], [[userId, "That light!"]]],
    [
      yuan,
      26,
      "下班路上的两分钟。",
      ["ferry", "bookshop"],
      [
        [tang, "第一张可以当壁纸"],
        [hazel, "Where is this?"],
        [formerFriend, "I used to walk here every day."],
      ],
    ],
    [max, 23, "Neunmal derselbe Blick aus dem Fenster, von sechs bis zweiundzwanzig Uhr.", windowViews, []],
    [formerFriend, 21, "Last week in this flat. I'll miss the mornings most.", ["balcony", "cat", "bicycle"], []],
    [tang, 20, "有没有人也喜欢下雨天不打伞，走一小段？", ["rain"], []],
    [hazel, 9, "Small victory: fixed the kettle with a paperclip and optimism.", [], [[yuan, "😂"]]],
    [yuan, 3, "今天只做了一件事：把欠了三个月的信写完了。", ["letter"], []],
  ];
  for (const [author, hoursAgo, text, photos, comments] of posts) {
    const id = control.publishPost(
      author,
      text,
      photos.map((name) => readPhoto(name).toString("base64")),
      hoursAgo,
    );
    for (const [person, said] of comments) control.publishComment(person, id, said);
  }
  control.deleteAccount(formerFriend);
}
