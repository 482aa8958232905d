import { readFileSync } from "node:fs";
import { join } from "node:path";
import { crc32, deflateSync } from "node:zlib";

export type Color = [red: number, green: number, blue: number];

/** The photos, each with the words that posts and stories use for what it shows. */
const photoWords = {
  hills: "后山 山上 晚霞 日落 夕阳 黄昏 长椅 hill sunset dusk evening bench",
  rain: "雨 伞 茶 rain raining umbrella drizzle puddle tea",
  noodles: "面馆 拉面 面条 汤 吃 做饭 番茄炒蛋 noodle soup ramen cook dinner kitchen bowl",
  sea: "海 沙滩 日出 sea beach sunrise dawn shore",
  cat: "猫 盐粒 豆腐 cat kitten purr paw",
  autumn: "秋 落叶 银杏 桂花 autumn leaves october november",
  bookshop: "书店 书架 看书 图书 小说 book bookshop library novel shelf",
  ferry: "船 码头 港 对岸 夜景 ferry ship harbour harbor pier skyline",
  picnic: "野餐 草地 公园 西瓜 周末 picnic park lawn melon weekend",
  letter: "写信 封信 回信 信封 信纸 明信片 瓶子 letter envelope postcard ink handwriting",
  balcony: "阳台 植物 浇水 薄荷 盆栽 balcony plant tomato basil ficus watering",
  station: "雪 车站 站台 冬天 snow station platform winter suitcase",
  desk: "加班 熬夜 凌晨 两点 睡不着 论文 代码 midnight deadline laptop desk essay sleepless",
  lighthouse: "灯塔 塔顶 灯芯 礁石 海鸥 暴风 雷 lighthouse cliff gull storm thunder",
  bicycle: "自行车 单车 骑车 面包 bike bicycle cycling bread bakery",
  frost: "霜 菜地 清晨 frost allotment kale frozen",
  boxes: "搬家 箱子 新家 box unpacking moving flat",
  carriage: "车厢 列车 火车 车票 星星 carriage conductor train ticket star",
};
export type Photo = keyof typeof photoWords;
const photos = Object.keys(photoWords) as Photo[];
/** The view from one window, every two hours from six in the morning. */
export const windowViews = ["06", "08", "10", "12", "14", "16", "18", "20", "22"].map(
  (hour) => `view-${hour}` as const,
);

export const pictureType = "image/webp";
export const photoSize = { width: 1080, height: 810 };
export const readPhoto = (name: Photo | (typeof windowViews)[number]) =>
  readFileSync(join(__dirname, `demo/photos/${name}.webp`));

export const readFace = (name: string) => readFileSync(join(__dirname, `demo/faces/${name}.webp`));

const says = (text: string, word: string) =>
  /^\w/.test(word) ? new RegExp(`\\b${word}(e?s)?\\b`, "i").test(text) : text.includes(word);

/** The photo that fits the text best, or else the texts around it. `shown` photos are used again after all others. */
export function photoFor(text: string, { around = "", shown = [] }: { around?: string; shown?: Photo[] } = {}): Photo {
  const rank = (name: Photo) => {
    const fit = (told: string) => photoWords[name].split(" ").filter((word) => says(told, word)).length;
    return fit(text) * 10 + Math.min(9, fit(around)) - shown.filter((other) => other === name).length * 1000;
  };
  return photos.map((name) => ({ name, rank: rank(name) })).toSorted((one, other) => other.rank - one.rank)[0]!.name;
}

/** An evening over hills, in the given colours: the sky's top and bottom, the sun, the hills. */
export function drawLandscape(width: number, height: number, [top, bottom, sun, hills]: [Color, Color, Color, Color]) {
  return encodePng(width, height, (x, y) => {
    for (const [layer, base] of [0.92, 0.78, 0.66].entries()) {
      const ridge = base + 0.05 * Math.sin(x * (5 + layer * 2) + layer * 2) + 0.02 * Math.sin(x * 17 + layer);
      if (y > ridge) return mix(hills, bottom, layer * 0.3);
    }
    const distance = Math.hypot((x - 0.64) * (width / height), y - 0.4);
    if (distance < 0.15) return sun;
    return mix(mix(top, bottom, y / 0.7), sun, Math.max(0, 0.35 - distance));
  });
}

export const mix = (one: Color, other: Color, share: number) =>
  one.map((value, channel) => value + (other[channel]! - value) * Math.min(1, share)) as Color;

/** `paint` gives the colour of a point, whose coordinates run from 0 to 1. The colour `clear` becomes transparent. */
export function encodePng(
  width: number,
  height: number,
  paint: (x: number, y: number) => Color,
  clear?: Color,
): Buffer {
  const rows = Buffer.alloc(height * (1 + width * 3));
  let at = 0;
  for (let y = 0; y < height; y += 1) {
    at += 1; // Each row begins with its filter: none.
    for (let x = 0; x < width; x += 1) for (const value of paint(x / width, y / height)) rows[at++] = Math.round(value);
  }
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const transparency = clear ? [chunk("tRNS", Buffer.from(clear.flatMap((value) => [0, value])))] : [];
  const content = [chunk("IHDR", header), ...transparency, chunk("IDAT", deflateSync(rows)), chunk("IEND")];
  return Buffer.concat([signature, ...content]);
}

function chunk(type: string, data = Buffer.alloc(0)): Buffer {
  const length = Buffer.alloc(4);
  const body = Buffer.concat([Buffer.from(type), data]);
  const checksum = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  checksum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, checksum]);
}
