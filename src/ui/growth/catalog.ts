/** A thing to wear or a page layout that growth unlocks. The server names them; the app holds what they look like. */
export interface PackagedGrowthAsset {
  id: string;
  kind: "theme" | "background" | "bubble" | "frame" | "quote" | "recap" | "cover" | "album";
  /** Where growth unlocks it. */
  level: number;
  name: { zh: string; en: string };
  /** The animal that looks into the picture. */
  family: string;
  palette: string;
  style: string;
  ready: true;
  /** Covers only: the kind of work that they open. */
  keepsake_kind?: "recap" | "album";
  /** Themes only: their background and their bubble. */
  components?: string[];
}

type Kind = PackagedGrowthAsset["kind"];
/** Family, palette and style. */
type Look = `${"cat" | "bear" | "rabbit" | "mixed"} ${"cream" | "rose" | "sage" | "blue" | "lilac"} ${string}`;

function assetOf(kind: Kind, id: string, level: number, zh: string, en: string, look: Look): PackagedGrowthAsset {
  const [family = "", palette = "", style = ""] = look.split(" ");
  return { id, kind, level, name: { zh, en }, family, palette, style, ready: true };
}

type Row = [id: string, level: number, zh: string, en: string, look: Look];
const background = (...row: Row) => assetOf("background", ...row);
const bubble = (...row: Row) => assetOf("bubble", ...row);
const quote = (...row: Row) => assetOf("quote", ...row);
const recap = (...row: Row) => assetOf("recap", ...row);
const album = (...row: Row) => assetOf("album", ...row);
const frame = (...row: Row) => assetOf("frame", ...row);

function cover(...[id, level, zh, en, look, keepsake_kind]: [...Row, "recap" | "album"]): PackagedGrowthAsset {
  return { ...assetOf("cover", id, level, zh, en, look), keepsake_kind };
}

function theme(...[id, ...row]: Row): PackagedGrowthAsset[] {
  const parts = [background(`${id}:background`, ...row), bubble(`${id}:bubble`, ...row)];
  return [...parts, { ...assetOf("theme", id, ...row), components: parts.map((part) => part.id) }];
}

/** Everything that growth can unlock, in the order in which screens list it. */
export const packagedGrowthAssets: readonly PackagedGrowthAsset[] = [
  ...theme("theme-dawn", 2, "晨光", "Morning light", "cat cream soft"),
  ...theme("theme-window", 2, "窗边", "By the window", "rabbit rose line"),
  ...theme("theme-garden", 2, "小院", "The courtyard", "bear sage letter"),
  ...theme("theme-rain", 10, "雨停之后", "After the rain", "cat blue soft"),
  ...theme("theme-orbit", 20, "环行", "In orbit", "bear blue fold"),
  ...theme("theme-keepsake", 30, "长长的信", "A long letter", "rabbit cream letter"),
  background("bg-horizon", 6, "远方", "The horizon", "cat blue soft"),
  background("bg-shade", 6, "树荫", "In the shade", "bear sage soft"),
  background("bg-rose", 7, "一朵玫瑰", "A rose for you", "rabbit rose soft"),
  background("bg-mist", 7, "晨雾", "Morning mist", "cat cream soft"),
  background("bg-grid", 12, "对面的灯火", "Lit windows", "cat blue line"),
  background("bg-letter", 12, "会飞的信", "Letters in flight", "rabbit cream letter"),
  background("bg-dawn", 18, "破晓", "Daybreak", "bear lilac soft"),
  background("bg-noon", 18, "正午的风筝", "A kite at noon", "cat sage soft"),
  background("bg-night", 18, "帐篷外的星空", "Stars over the tent", "bear blue soft"),
  background("bg-tide", 19, "退潮", "Low tide", "rabbit blue paper"),
  background("bg-fold", 19, "纸鹤", "The paper crane", "bear lilac fold"),
  background("bg-linen", 26, "晾衣天", "Washing day", "cat cream thread"),
  background("bg-moon", 26, "月下", "Under the moon", "rabbit blue fold"),
  bubble("bubble-note", 9, "小纸条", "A folded note", "rabbit rose letter"),
  bubble("bubble-cloud", 9, "云朵", "Cloud", "cat blue soft"),
  bubble("bubble-green", 16, "新叶", "New leaf", "bear sage soft"),
  bubble("bubble-mist", 16, "一杯热气", "A warm cup", "cat cream soft"),
  bubble("bubble-ticket", 21, "票根", "Ticket stub", "bear rose ticket"),
  bubble("bubble-bookmark", 21, "书签", "Bookmark", "rabbit sage book"),
  bubble("bubble-fold", 22, "纸鹤", "Paper crane", "cat lilac fold"),
  bubble("bubble-envelope", 22, "信封", "Envelope", "rabbit blue letter"),
  bubble("bubble-moon", 29, "月亮", "Moon", "bear blue orbit"),
  bubble("bubble-evening", 29, "傍晚", "Evening", "cat rose soft"),
  quote("quote-note", 5, "随手一记", "A quick note", "rabbit cream letter"),
  quote("quote-film", 8, "胶片", "Film strip", "cat rose film"),
  quote("quote-postcard", 28, "明信片", "Postcard", "bear blue ticket"),
  quote("quote-page", 28, "书页", "A page of a book", "rabbit sage book"),
  recap("recap-days", 10, "一天一天", "Day by day", "cat cream calendar"),
  recap("recap-chapters", 14, "分章", "In chapters", "rabbit rose book"),
  recap("recap-long", 20, "长卷", "One long scroll", "bear blue long"),
  cover("cover-season", 15, "这一季", "This season", "cat rose film", "recap"),
  cover("cover-together", 25, "一起翻过的日子", "Days we’ve shared", "rabbit blue album", "album"),
  album("album-margins", 27, "页边小记", "In the margins", "mixed sage letter"),
  album("album-bound", 30, "线装", "Thread-bound", "bear cream album"),
  frame("frame-thread", 5, "红线", "Red thread", "cat rose thread"),
  frame("frame-rain", 10, "细雨", "Drizzle", "bear blue rain"),
  frame("frame-paper", 15, "纸边", "Paper edge", "rabbit cream paper"),
  frame("frame-orbit", 20, "轨道", "In orbit", "bear blue orbit"),
  frame("frame-book", 25, "翻开的书", "Open book", "rabbit sage book"),
  frame("frame-halo", 30, "光晕", "Halo", "cat cream halo"),
];
