import { fade, place, ribbon, sheet, type Point } from "../paint";
import { lantern } from "../scene";
import { backdrop, ear, face, lock, neck, pose, pullover, sun, type Sitter, type Tones } from "./figure";

/** Dalmet, who keeps a tea house. */
export function dalmet(): Sitter {
  const tones: Tones = {
    skin: "#d9a27c",
    blush: "#c9694f",
    shadow: "#a0644c",
    light: "#ffd9b0",
    lip: "#b8604e",
    hair: "#b9b2b4",
    iris: "#6b4a34",
    line: "#33202a",
  };
  const head = pose([484, 450], 1.36, -3);
  const { put, at } = head;
  const silver = (from: Point, to: Point) => fade("0 #ffffff, 0.45 #d6d0d2, 1 #8c8391", { from, to });
  const hairFill = silver([690, 170], [330, 560]);
  const shine = ["#ffffff", "#f3ecea", "#a59ca8", "#8c8391"];
  const rim = { color: "#fffdf6", toward: [0.8, -0.6] as Point, width: 4 };
  const soft = { fill: hairFill, lift: 5, shadow: "#6b4238" };
  const backHair = sheet({
    path: put(
      "M0 -206C-84 -204 -128 -158 -130 -74C-132 -40 -126 0 -108 24L108 24C126 0 134 -40 132 -74C130 -158 84 -204 0 -206Z",
    ),
    fill: hairFill,
  });
  const hair =
    lock(
      head,
      "-8 -196, -86 -200, -136 -146, -140 -70, -128 -14, -108 26",
      "-4 -168, -54 -134, -90 -98, -100 -58, -102 -16, -107 25",
      4,
      shine,
      20,
      { ...soft, rim },
    ) +
    lock(
      head,
      "-14 -196, 70 -212, 134 -154, 140 -70, 128 -14, 110 26",
      "-10 -168, 42 -134, 90 -98, 100 -58, 102 -16, 109 25",
      8,
      shine,
      22,
      { ...soft, rim },
    );
  // The beard leaves the mouth free; the moustache lies over its edge.
  const beard =
    sheet({
      path: put(
        "M-104 4C-108 60 -92 112 -62 142C-40 166 -18 178 2 178C24 178 46 166 66 142C96 112 112 60 106 4C98 30 88 50 66 56C44 58 24 50 2 50C-22 50 -42 58 -64 56C-86 50 -96 30 -104 4Z",
      ),
      fill: silver([640, 480], [400, 700]),
      shades: [
        { color: "#8c7f8c", opacity: 0.7, from: at([-80, 150]), to: at([30, 90]), stops: "0 0.9, 0.6 0.3, 1 0" },
      ],
      rim: { ...rim, toward: [0.7, 0.1], width: 3 },
    }) +
    Array.from({ length: 44 }, (_, i) => {
      const part = i / 43;
      const x = -92 + 186 * part;
      const bow = Math.sin(Math.PI * part);
      const line: Point[] = [
        [x * 0.98, 40 + 16 * bow],
        [x * 0.9, 74 + 30 * bow],
        [x * 0.66 + 4, 96 + 70 * bow],
      ];
      return `<path d="${put(ribbon(line, (p) => 2.6 * Math.sin(Math.PI * p) + 0.3))}" fill="${shine[(i * 3) % 4]}" opacity=".34"/>`;
    }).join("");
  const moustache = [-1, 1]
    .map((side) =>
      sheet({
        path: put(
          `M${side * 2} 54C${side * 20} 50 ${side * 44} 56 ${side * 62} 80C${side * 46} 78 ${side * 24} 74 ${side * 2} 66Z`,
        ),
        fill: silver(at([60, 50]), at([-60, 80])),
        rim: { ...rim, width: 2.4 },
        lift: 2,
        shadow: "#6b4238",
      }),
    )
    .join("");
  const laugh = [-1, 1]
    .flatMap((side) => [
      ribbon(
        [
          [side * 86 + 2, 4],
          [side * 95, -3],
        ],
        (p) => 3 * Math.sin(Math.PI * (0.1 + 0.8 * p)),
      ),
      ribbon(
        [
          [side * 86 + 2, 11],
          [side * 96, 12],
        ],
        (p) => 3 * Math.sin(Math.PI * (0.1 + 0.8 * p)),
      ),
    ])
    .map(put)
    .join("");
  const cardigan = { light: "#a98298", middle: "#7a5570", deep: "#4a304c", stitch: "#38203c" };
  const shirt = sheet({
    path: "M392 740L604 734C590 860 556 980 500 1090C446 980 408 860 392 740Z",
    fill: fade("0 #fffaf0, 1 #e3cdb8", { from: [600, 740], to: [420, 1050] }),
    shades: [{ color: "#b98f7c", opacity: 0.7, around: [496, 760], radius: 170, stops: "0 0.9, 1 0" }],
  });
  const lapel = (side: number) => {
    const x = (value: number) => 498 + side * value;
    return sheet({
      path: `M${x(112)} 716C${x(150)} 760 ${x(130)} 880 ${x(8)} 1110L${x(8)} 1300L${x(66)} 1300C${x(70)} 1180 ${x(190)} 960 ${x(150)} 760Z`,
      fill: fade("0 #b98fa6, 1 #5f4060", { from: [x(0) + 150, 740], to: [x(0) - 60, 1200] }),
      lift: 6,
      shadow: "#2c1a30",
      rim: { color: "#f0d6e0", toward: [0.5, -0.8], width: 4 },
    });
  };
  const collarPoint = (side: number) => {
    const x = (value: number) => 496 + side * value;
    return sheet({
      path: `M${x(104)} 690C${x(80)} 740 ${x(40)} 768 ${x(4)} 776L${x(52)} 850L${x(132)} 760Z`,
      fill: fade("0 #ffffff, 1 #e6d3c2", { from: [x(100), 700], to: [x(30), 850] }),
      lift: 5,
      shadow: "#5a3a3a",
      rim: { color: "#ffffff", toward: [0.4, -0.8], width: 3 },
    });
  };
  const cup: Point = [196, 1222];
  const steam = [-20, 22].map((dx) =>
    ribbon(
      [
        [cup[0] + dx, cup[1] - 130],
        [cup[0] + dx + 20, cup[1] - 190],
        [cup[0] + dx - 14, cup[1] - 250],
        [cup[0] + dx + 12, cup[1] - 330],
      ],
      (p) => 17 * Math.sin(Math.PI * p),
    ),
  );
  const tea = `<path d="${steam.join("")}" fill="#fff6ea" opacity=".65" style="filter:blur(5px)"/>${sheet({
    path: place("M-84 -112L84 -112C84 -50 62 -6 34 0L-34 0C-62 -6 -84 -50 -84 -112Z", cup),
    fill: fade("0 #f08a6b, 1 #a93828", { from: [cup[0] + 60, cup[1] - 110], to: [cup[0] - 60, cup[1]] }),
    rim: { color: "#ffe0cc", toward: [0.6, -0.7], width: 5 },
    lift: 7,
    shadow: "#2c1a30",
  })}<ellipse cx="${cup[0]}" cy="${cup[1] - 112}" rx="80" ry="14" fill="#7a3a24"/><ellipse cx="${cup[0] + 8}" cy="${cup[1] - 110}" rx="62" ry="8" fill="#d98a4e" opacity=".7"/>`;
  const counter = `${sheet({
    path: "M-60 1196L1060 1196L1060 1400L-60 1400Z",
    fill: fade("0 #a8705c, 1 #5f3a40", { from: [0, 1196], to: [0, 1320] }),
    lift: 8,
    shadow: "#2c1a30",
    rim: { color: "#ffe0c0", toward: [0.2, -1], width: 5 },
  })}<path d="M-60 1226H1060" stroke="#4a2c38" stroke-width="4" opacity=".4"/>`;
  const jar = (x: number, y: number, w: number, h: number, color: string) =>
    sheet({
      path: `M${x} ${y}V${y - h + 14}Q${x} ${y - h} ${x + 14} ${y - h}H${x + w - 14}Q${x + w} ${y - h} ${x + w} ${y - h + 14}V${y}Z`,
      fill: fade(`0 ${color}, 1 #6b4452`, { from: [x + w, y - h], to: [x - w * 0.4, y + h * 0.4] }),
      rim: { color: "#ffeed6", toward: [0.6, -0.7], width: 3 },
    }) +
    `<rect x="${x + 4}" y="${y - h - 14}" width="${w - 8}" height="16" rx="4" fill="#7d5348"/><rect x="${x + w * 0.2}" y="${y - h * 0.62}" width="${w * 0.6}" height="${h * 0.3}" rx="3" fill="#fff3dc" opacity=".85"/>`;
  const shelf = (y: number) =>
    `<path d="M-10 ${y}H970V${y + 20}H-10Z" fill="#8a5a50"/><path d="M-10 ${y}H970V${y + 5}H-10Z" fill="#d9a184"/>`;
  return {
    behind: `${backdrop("0 #b98a90, 0.4 #d9aea0, 0.8 #f0cdaa, 1 #c9958a")}${shelf(330)}${shelf(640)}
    ${jar(22, 330, 76, 104, "#d9b08c")}${jar(112, 330, 64, 84, "#a9b08c")}${jar(840, 330, 80, 112, "#e0a890")}${jar(14, 640, 70, 96, "#c9a0a8")}${jar(96, 640, 58, 76, "#e3c08c")}${jar(812, 640, 62, 84, "#a9b49a")}${jar(886, 640, 66, 104, "#d99c7c")}
    ${sun("#fff3d9", "#fad3a4", "#eeb08c")}<path d="M806 0V86" stroke="#5b3242" stroke-width="5"/>${lantern([806, 86], 1.9)}`,
    figure: `${backHair}${pullover(cardigan)}${shirt}${neck(head, tones, true)}${collarPoint(-1)}${collarPoint(1)}${lapel(-1)}${lapel(1)}${ear(head, tones, 1)}${ear(head, tones, -1)}
    ${face(head, tones, { look: 3, strong: true, under: beard })}${moustache}<path d="${laugh}" fill="#a0644c" opacity=".8"/>${hair}`,
    beside: `${counter}${tea}`,
  };
}
