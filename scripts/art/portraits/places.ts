import { companion, coralCrane } from "../animals";
import { contour, disc, fade, groundAt, mix, place, ribbon, sheet, type Picture, type Point } from "../paint";
import { cypress, daisy, plant } from "../plants";
import { background, backdrop, cumulus, haze, land, lantern, shine, streaks, type Air } from "../scene";
import { board, cup, leaves, slab, steam } from "../things";
import { dalmet } from "./dalmet";
import type { Sitter } from "./figure";
import { ivro } from "./ivro";
import { kestin } from "./kestin";
import { oluma } from "./oluma";
import { parovi } from "./parovi";

/** What they lean on: just behind the line in which one writes. */
const EDGE = 2090;

/** Their head is a third as wide as the picture and below its middle: a chat begins above it, in the quiet part. */
const somebody = ({ figure }: Sitter) => `<g transform="translate(108 950) scale(.9)">${figure}</g>`;

/** A big soft sun or moon behind the head. */
const disk = (light: string, dark: string, edge: string) =>
  sheet({
    path: disc([560, 1336], 376),
    fill: fade(`0 ${light}, 1 ${dark}`, { from: [690, 980], to: [440, 1700] }),
    shades: [{ color: edge, opacity: 0.6, around: [640, 1260], radius: 470, stops: "0 0, 0.6 0.02, 1 0.75" }],
  });

/** Kestin leans on the harbour wall, and the cat sits on it. */
function harbour(): Picture {
  const gulls = [
    [250, 700, 1.3],
    [390, 610, 0.9],
    [820, 420, 1],
  ].map(([x, y, scale]) =>
    place(
      ribbon("-34 -8, -14 -14, 0 2, 14 -14, 34 -8", (part) => 7 * Math.sin(Math.PI * part)),
      [x!, y!],
      { scale: scale! },
    ),
  );
  const waves = Array.from({ length: 26 }, (_, i) => {
    const [x, y, w] = [(i * 337) % 1080, 1800 + i * 12, 40 + ((i * 53) % 90)];
    return `M${x - w} ${y}q${w} -7 ${2 * w} 0q${-w} 6 ${-2 * w} 0Z`;
  });
  return background(`${backdrop("0 #4f7196, 0.3 #7396b4, 0.6 #a9c0cb, 0.76 #dfe2d8, 1 #dfe2d8")}${disk("#fffaf0", "#e9dccb", "#b9c3c9")}
    ${streaks("240 330 330 20, 860 210 300 18, 900 760 280 16, 160 980 260 14, 980 1090 220 12", "#7f9fb8", "#dfe6e4", 0.6)}<path d="${gulls.join("")}" fill="#f4f2ea"/>
    ${backdrop("0 #8fb0c4, 1 #5f86a8", 1770)}${haze([540, 1770], 700, 14, "#fff6e8", 0.7, 8)}<path d="${waves.join("")}" fill="#d9e6ee" opacity=".35"/>
    ${sheet({ path: "M850 1790C870 1738 950 1712 1140 1704L1140 1806L838 1806Z", fill: "#4a6688" })}
    ${sheet({ path: "M928 1738L948 1390L1008 1390L1028 1738Z", fill: fade("0 #fff6e8, 1 #b9c0cc", { from: [1028, 1400], to: [930, 1700] }) })}<path d="M944.500 1452L1011.500 1452L1015 1526L941 1526ZM936.500 1600L1019.500 1600L1023.500 1672L932.500 1672Z" fill="#c64e39"/><path d="M932 1390H1024V1374H932ZM952 1374H1004V1322H952ZM942 1322L978 1282L1014 1322Z" fill="#33425f"/><rect x="961" y="1330" width="34" height="40" fill="#ffe7a8"/>${shine([978, 1350], 74, "#ffe7a8", 0.6)}
    ${somebody(kestin())}
    ${sheet({ path: slab(-40, EDGE, 1160, 300), fill: fade("0 #7f93b0, 1 #3f5278", { from: [0, EDGE], to: [0, 2340] }) })}<path d="M0 2236H1080M150 2140V2236M470 2140V2236M800 2140V2236M310 2236V2340M640 2236V2340M960 2236V2340" stroke="#33466c" stroke-width="5" opacity=".3"/>
    ${board(-40, EDGE, 1160, 52, "#c3d0dc", "#7f93b0", 10)}
    ${companion("cat", [176, EDGE + 6], { scale: 0.72, coat: ["#f3b680", "#a8603f"], glow: "#fff0dc", wears: "bow", shadow: "#33466c" })}`);
}

/** Ivro has stopped where one sees the whole way. */
function mountain(): Picture {
  const air: Air = { mist: "#dfe6bc", warm: "#fffbd8", edge: "#fffaf0", lamp: [640, 1500], reach: 1300 };
  const ridge = (line: string, y: number, top: string, foot: string) =>
    sheet({
      path: `M${line}L1140 2340L-60 2340Z`,
      fill: fade(`0 ${top}, 1 ${foot}`, { from: [0, y], to: [0, y + 420] }),
      rim: { color: "#fffaf0", toward: [0.5, -0.85], width: 4 },
    });
  const slope = contour("-60 1850, 160 1790, 380 1850, 700 1830, 900 1760, 1140 1800", 8, 8);
  const hill = contour("-60 2110, 200 2080, 460 2096, 700 2104, 900 2080, 1140 2100", 7, 5);
  const firs = [
    [64, 250],
    [134, 180],
    [1010, 260],
    [946, 170],
  ].map(([x, height]) => cypress([x!, groundAt(slope, x!) + 6], height!));
  const flowers = [
    [48, 190, -0.08, 26],
    [318, 120, 0.06, 22],
    [960, 200, -0.08, 28],
    [1040, 140, 0.05, 23],
  ].map(([x, height, lean, size], i) =>
    plant(daisy([x!, 2240], height!, lean!, size!, i + 2), "#3f6a4c", i % 2 ? "#e8775b" : "#fffdf0", "#f0b54a"),
  );
  const kite = (path: string) => place(path, [936, 1040], { turn: -20, scale: 0.56 });
  return background(`${backdrop("0 #86b4c0, 0.3 #b5d3cc, 0.6 #e3ebcc, 0.8 #fbeecb, 1 #efd9a8")}${disk("#fffdec", "#fbe7b4", "#d9dcae")}
    ${cumulus([860, 520], 480, 5, "#ffffff", "#b9d4d2")}${cumulus([150, 1090], 360, 8, "#ffffff", "#cfe0d4")}
    <path d="${ribbon("936 1046, 1000 1200, 960 1420, 1010 1600, 990 1800", () => 2.5)}" fill="#fffaf0" opacity=".8"/>${sheet({ path: kite("M0 -150L96 0L0 176L-96 0Z"), fill: fade("0 #f4937a, 1 #b9432f", { from: [980, 950], to: [890, 1130] }), rim: { color: "#ffe6d6", toward: [0.4, -0.8], width: 3 } })}<path d="${kite("M-2 -150L2 -150L2 176L-2 176ZM-96 -2L96 -2L96 2L-96 2Z")}" fill="#7d2b25" opacity=".5"/>
    ${ridge("-60 1660L50 1560L150 1440L250 1580L360 1670L480 1730L760 1710L850 1580L950 1470L1040 1590L1140 1650", 1440, "#a9c0be", "#dfe4cf")}<path d="M150 1440L214 1530L182 1514L164 1556L138 1510L92 1520ZM950 1470L1008 1538L974 1528L952 1568L922 1518L896 1536Z" fill="#fffdf6" opacity=".9"/>
    ${land(slope, "#9cc09c", "#779f86", 340, air)}${sheet({ path: firs.join(""), fill: fade("0 #4a8064, 1 #7fae84", { from: [0, 1550], to: [0, 1850] }), rim: { color: "#f4fbd0", toward: [0.6, -0.7], width: 3 } })}
    ${somebody(ivro())}
    ${land(hill, "#8fb882", "#4f8264", 300, { ...air, mist: "#5f9870" })}${companion("rabbit", [184, groundAt(hill, 184) + 12], { scale: 0.84, coat: ["#fffaf0", "#c9bca4"], glow: "#fffff0", wears: "scarf", shadow: "#33604a" })}${flowers.join("")}`);
}

/** Oluma's roof: the tomatoes are nearly ready. */
function roof(): Picture {
  const tomato = (x: number, y: number, r = 32) =>
    `${sheet({ path: disc([x, y], r, r * 0.94), fill: fade("0 #ff9d76, 1 #b93a2a", { from: [x + r * 0.6, y - r], to: [x - r * 0.6, y + r] }), rim: { color: "#ffe0c8", toward: [0.5, -0.8], width: 3.5 }, lift: 4, shadow: "#2f4a3a" })}<path d="${[-64, -20, 24, 66].map((turn) => place("M-4 0L0 -17L4 0Z", [x, y - r * 0.76], { turn })).join("")}" fill="#35604f"/>`;
  const vine = (x: number, side: number, seed: number) =>
    `<path d="${ribbon(
      [
        [x, 2140],
        [x + side * 14, 1700],
        [x - side * 6, 1240],
      ],
      (part) => 10 - 6 * part,
    )}" fill="#4a755a"/>${[1990, 1850, 1710, 1580, 1460, 1350, 1260]
      .map((y, i) =>
        leaves([x + (i % 2 ? 10 : -10), y], 5, 186 - i * 15, i % 2 ? "#b5d694" : "#9cc48e", "#3c6852", seed + i, 98),
      )
      .join("")}`;
  const bed = [100, 150, 105, 88, 84, 84, 88, 105, 150, 110]
    .map((size, i) => leaves([-10 + i * 122, EDGE + 20], 9, size * 1.1, "#b5d694", "#35705a", i + 3, 76))
    .join("");
  const bulbs = Array.from({ length: 11 }, (_, i): Point => {
    const x = 10 + i * 106;
    return [x, 420 + 120 * Math.sin((Math.PI * (x + 60)) / 1200) + (i % 2) * 5];
  });
  const lights = bulbs.map(
    ([x, y]) => `${shine([x, y + 24], 44, "#ffe6a4", 0.7)}<path d="${disc([x, y + 24], 14, 18)}" fill="#fffbe0"/>`,
  );
  return background(`${backdrop("0 #7fa894, 0.3 #a3c29c, 0.6 #d3dba8, 0.8 #f0e6b4, 1 #dcc98a")}${disk("#fffbe0", "#f6e2a0", "#cfd08c")}
    <path d="${ribbon([[-60, 400], ...bulbs, [1140, 400]], () => 5)}" fill="#4a6a58"/>${lights.join("")}
    ${vine(44, 1, 3)}${vine(1036, -1, 12)}${tomato(122, 1560)}${tomato(54, 1790, 36)}${tomato(964, 1490)}${tomato(1024, 1700, 36)}${tomato(952, 1880, 30)}${tomato(140, 1930, 30)}
    ${somebody(oluma())}
    ${bed}${tomato(236, 2040, 32)}${tomato(850, 2050, 34)}${tomato(744, 2076, 25)}
    ${board(-40, EDGE + 20, 1160, 46, "#f4cda4", "#c08a66", 8)}${[0, 1, 2].map((i) => board(-40, EDGE + 66 + i * 70, 1160, 68, mix("#e3b088", "#b87a5a", i / 3), mix("#b87a5a", "#7f4c44", i / 3), 4)).join("")}`);
}

/** Dalmet's tea house, between two guests. */
function teaHouse(): Picture {
  const jar = (x: number, y: number, width: number, height: number, color: string) =>
    `${sheet({ path: slab(x, y - height, width, height), fill: fade(`0 ${color}, 1 #6b4452`, { from: [x + width, y - height], to: [x - width * 0.4, y + height * 0.4] }), rim: { color: "#ffeed6", toward: [0.6, -0.7], width: 3 } })}<path d="${slab(x + 4, y - height - 17, width - 8, 18)}" fill="#7d5348"/><path d="${slab(x + width * 0.2, y - height * 0.62, width * 0.6, height * 0.32)}" fill="#fff3dc" opacity=".85"/>`;
  const shelf = (y: number) =>
    `<path d="${slab(-10, y, 1100, 24)}" fill="#8a5a50"/><path d="${slab(-10, y, 1100, 6)}" fill="#d9a184"/>`;
  const lamps = [
    [170, 380, 2.6],
    [930, 560, 3],
    [640, 190, 2.2],
  ].map(([x, y, scale]) => `<path d="M${x} 90V${y}" stroke="#5b3242" stroke-width="6"/>${lantern([x!, y!], scale)}`);
  const pot: Point = [872, EDGE + 6];
  return background(`${backdrop("0 #a87a86, 0.3 #c99a9c, 0.6 #e3b8a4, 0.8 #f0cdaa, 1 #c9958a")}${board(-40, -20, 1160, 112, "#8f5f5c", "#5f3a48", 12)}<g opacity=".72">${lamps.join("")}</g>
    ${shelf(1330)}${shelf(1700)}${jar(18, 1330, 90, 124, "#d9b08c")}${jar(122, 1330, 70, 98, "#a9b08c")}${jar(960, 1330, 88, 130, "#e0a890")}${jar(12, 1700, 80, 112, "#c9a0a8")}${jar(106, 1700, 66, 88, "#e3c08c")}${jar(920, 1700, 62, 92, "#a9b49a")}${jar(1000, 1700, 72, 120, "#d99c7c")}
    ${disk("#fff3d9", "#fad3a4", "#eeb08c")}
    ${somebody(dalmet())}
    ${backdrop("0 #a9705f, 1 #6b4048", EDGE)}${board(-40, EDGE, 1160, 74, "#d9a07c", "#9a6250", 12)}<path d="M0 ${EDGE + 34}H1080" stroke="#7a4640" stroke-width="4" opacity=".35"/>
    ${steam([196, EDGE - 110], 250, 24, 0.6, 20)}${cup([196, EDGE + 12], { scale: 1.34, flip: true })}
    ${sheet({ path: place("M-66 0C-96 -40 -84 -112 0 -116C84 -112 96 -40 66 0Z", pot, { scale: 1.1 }), fill: fade("0 #fff3e2, 1 #c9a094", { from: [940, EDGE - 110], to: [800, EDGE] }), lift: 4, rim: { color: "#ffffff", toward: [0.5, -0.8], width: 4 } })}${sheet(
      {
        path: place(
          ribbon("-76 -68, -118 -78, -136 -124", (part) => 30 - 12 * part),
          pot,
        ),
        fill: "#e3c4b4",
      },
    )}<path d="${place(
      ribbon("70 -104, 124 -96, 120 -36, 72 -30", () => 13),
      pot,
    )}" fill="#c9a094"/><path d="${place(`${disc([0, -134], 13, 11)}${slab(-38, -126, 76, 8)}`, pot)}" fill="#c64e39"/>`);
}

/** Parovi's desk, with the letters that are not sent yet. */
function writingDesk(): Picture {
  const bough = (root: Point, tip: Point, seed: number) => {
    const at = (part: number): Point => [root[0] + (tip[0] - root[0]) * part, root[1] + (tip[1] - root[1]) * part];
    return `<path d="${ribbon([root, tip], (part) => 10 - 7 * part)}" fill="#566656"/>${Array.from({ length: 9 }, (_, i) => leaves(at((i + 0.5) / 9), 3, 150 - i * 6, "#b5b594", "#62705c", seed + i, 62)).join("")}`;
  };
  const page = (y: number, turn: number, width: number) =>
    sheet({
      path: place(slab(-width / 2, -9, width, 18), [206, y], { turn }),
      fill: fade("0 #fffdf6, 1 #e3c4b0", { from: [206, y - 9], to: [206, y + 9] }),
      lift: 3,
      shadow: "#7a4038",
    });
  const hung = [
    [230, 560, 0.5, -6],
    [590, 330, 0.4, 8],
    [880, 700, 0.56, -4],
  ].map(
    ([x, y, scale, turn], i) =>
      `<path d="M${x} 0V${y! - 90 * scale!}" stroke="#fff0e0" stroke-width="3" opacity=".8"/>${coralCrane([x!, y!], { scale, turn, flip: i === 1, edge: true })}`,
  );
  return background(`${backdrop("0 #c97f78, 0.3 #dd9a86, 0.6 #efb898, 0.8 #f8d4ac, 1 #f2b896")}${disk("#fff0cf", "#fbc898", "#f0a27c")}<g opacity=".72">${hung.join("")}</g>
    ${bough([-20, 2140], [92, 1270], 3)}${bough([1100, 2140], [1004, 1190], 7)}
    ${somebody(parovi())}
    ${backdrop("0 #e9b498, 1 #c98a7c", EDGE)}${board(-40, EDGE, 1160, 80, "#fbdcc0", "#d9a086", 12)}
    ${page(EDGE - 2, -2, 250)}${page(EDGE - 18, 1, 236)}${page(EDGE - 34, -3, 240)}${coralCrane([206, EDGE - 42], { scale: 0.42, edge: true })}
    ${sheet({ path: place("M-46 0L-52 -56C-52 -74 52 -74 52 -56L46 0Z", [908, EDGE + 10]), fill: fade("0 #7f6a94, 1 #3a2a54", { from: [950, EDGE - 60], to: [860, EDGE] }), lift: 4, rim: { color: "#e9dcf4", toward: [0.5, -0.8], width: 3 } })}<path d="${place(
      ribbon("-4 -58, 32 -164, 108 -274", (part) => 6 + 40 * Math.sin(Math.PI * Math.max(0, part - 0.25) ** 0.9)),
      [908, EDGE + 10],
    )}" fill="#fff6ea"/>`);
}

/** What lies behind the chats with the official characters. */
export const places: Record<string, () => Picture> = {
  parovi: writingDesk,
  oluma: roof,
  kestin: harbour,
  ivro: mountain,
  dalmet: teaHouse,
};
