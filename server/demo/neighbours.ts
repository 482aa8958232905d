import type { Control } from "../control";
import { drawLandscape, readPhoto, windowViews } from "../pictures";

type Colors = Parameters<typeof drawLandscape>[2];

const dusk: Colors = [
  [38, 52, 96],
  [238, 148, 122],
  [255, 222, 170],
  [34, 38, 66],
];
const morning: Colors = [
  [126, 178, 206],
  [248, 224, 190],
  [255, 250, 226],
  [62, 98, 92],
];
const rain: Colors = [
  [74, 88, 104],
  [168, 182, 188],
  [214, 222, 220],
  [44, 56, 62],
];

const mix = (one: Colors, other: Colors, share: number) =>
  one.map((color, index) =>
    color.map((value, part) => Math.round(value + (other[index]![part]! - value) * share)),
  ) as unknown as Colors;

/** Whoever signs in as the second of them meets the demo account from the other side. */
export const neighbourSignIn = { email: "yuan@ostrel.local", password: "ostrel-demo" };

/** Other people around the demo account: a friend, somebody who wants to become one, and what they post. */
export function addNeighbours(control: Control, userId: string): void {
  const add = (name: string, colors: Colors, signIn = {}) => {
    const person = control.createAccount({ preferred_name: name, time_zone: "Asia/Shanghai", ...signIn }).userId;
    const avatar = control.addFile(person, "image/png", drawLandscape(192, 192, colors).toString("base64"));
    control.write(person, {
      users: control.records(person, "users").map((user) => ({ ...user, avatar_ref: avatar.id })),
    });
    return person;
  };
  const yuan = add("阿远", dusk, neighbourSignIn);
  const hazel = add("Hazel", morning);
  const tang = add("小棠", rain);
  const max = add("Maximiliane Hohenberg-Lindqvist", mix(morning, dusk, 0.5));
  const formerFriend = add("Theo", mix(rain, morning, 0.25));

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
