import { companion, songbird } from "../animals";
import { disc, fade, mix, paper, place, random, ribbon, sheet, type Picture, type Point } from "../paint";
import { shine as pool, spark } from "../scene";
import { leaves, pot } from "../things";
import { backdrop, collar, ear, face, kerchief, lock, neck, pose, pullover, sun, type Tones } from "./figure";

/** A face that fills a small square. */
const close = (behind: string, figure: string): Picture => ({
  width: 384,
  height: 384,
  format: "webp",
  quality: 0.86,
  svg: `<g transform="scale(.4)">${behind}<g transform="translate(-38 -22) scale(1.08)">${figure}</g></g>${paper(384, 384, 0.1)}`,
});

const rim = { color: "#ffe4cc", toward: [0.8, -0.6] as Point, width: 4 };

/** Mira, in a beret. */
function mira(): Picture {
  const tones: Tones = {
    skin: "#f6cdb0",
    blush: "#e8806c",
    shadow: "#cf8f80",
    light: "#fff0e0",
    lip: "#cf5a52",
    hair: "#2c2440",
    iris: "#5f4a7a",
    line: "#2a1c34",
  };
  const head = pose([480, 450], 1.36, 5);
  const { put, at } = head;
  const fill = fade("0 #6a5c8a, 0.45 #352a50, 1 #1f1832", { from: [690, 170], to: [330, 640] });
  const shine = ["#7a6a9a", "#54467a", "#1f1832", "#9a86b0"];
  const soft = { fill, lift: 5, shadow: "#5a2f48" };
  const back = sheet({
    path: put(
      "M0 -214C-90 -212 -142 -160 -146 -70C-150 0 -148 60 -134 122L134 122C148 60 150 0 146 -70C142 -160 90 -212 0 -214Z",
    ),
    fill,
  });
  const side = (s: number) => {
    const line = (text: string) =>
      text.split(",").map((pair): Point => {
        const [x, y] = pair.trim().split(" ").map(Number) as Point;
        return [x * s, y];
      });
    return lock(
      head,
      line("30 -206, 104 -190, 146 -110, 152 -10, 146 70, 112 130"),
      line("26 -196, 76 -120, 100 -60, 101 10, 98 70, 111 130"),
      5 + s,
      shine,
      14,
      { ...soft, ...(s > 0 && { rim }) },
    );
  };
  const fringe = lock(
    head,
    "-24 -206, -92 -168, -112 -104, -106 -46",
    "-12 -206, 66 -176, 104 -112, 104 -52",
    9,
    shine,
    24,
    soft,
  );
  const beret = `${sheet({ path: put("M8 -262L20 -296L32 -292L26 -258Z"), fill: "#a93c2d" })}${sheet({
    path: put("M-132 -136C-176 -204 -104 -270 12 -272C128 -272 190 -206 138 -142C92 -186 -82 -186 -132 -136Z"),
    fill: fade("0 #f28a6b, 0.5 #c64e39, 1 #8d3030", { from: at([120, -260]), to: at([-120, -140]) }),
    shades: [{ color: "#7d2620", opacity: 0.6, from: at([-150, -170]), to: at([20, -220]), stops: "0 0.8, 1 0" }],
    rim,
    lift: 6,
    shadow: "#1f1832",
  })}`;
  const wool = { light: "#e3d9f0", middle: "#b9a6d0", deep: "#7f6a9c", stitch: "#6b5688" };
  const roll = collar(wool);
  return close(
    `${backdrop("0 #5f5490, 0.5 #8f7fb0, 1 #c9a6bc")}${sun("#fff3e0", "#f4d0bc", "#c9a6c0")}`,
    `${back}${pullover(wool)}${roll.back}${neck(head, tones)}${roll.front}${face(head, tones, { look: -4 })}${side(-1)}${side(1)}${fringe}${beret}`,
  );
}

/** Juno, with round glasses and a bun. */
function juno(): Picture {
  const tones: Tones = {
    skin: "#a5694a",
    blush: "#b9523c",
    shadow: "#6f4034",
    light: "#dba27c",
    lip: "#9a3f3a",
    hair: "#2a1c28",
    iris: "#5a3626",
    line: "#22121a",
  };
  const head = pose([484, 470], 1.32, -5);
  const { put, at } = head;
  const fill = fade("0 #6a4a54, 0.5 #35222f, 1 #1c1220", { from: [690, 170], to: [330, 560] });
  const shine = ["#7f5a60", "#4a3040", "#1c1220"];
  const soft = { fill, lift: 5, shadow: "#3a1a1c" };
  const back = sheet({
    path: put(
      "M0 -208C-84 -206 -126 -158 -126 -74C-128 -40 -118 -4 -106 14L106 14C120 -4 130 -40 128 -74C128 -158 84 -206 0 -208Z",
    ),
    fill,
  });
  const coil = Array.from({ length: 5 }, (_, ring) =>
    ribbon(
      Array.from({ length: 17 }, (_, i): Point => {
        const angle = i * 0.36 + ring * 1.3;
        const reach = 12 + ring * 12;
        return [6 + Math.cos(angle) * reach, -236 + Math.sin(angle) * reach * 0.92];
      }),
      (part) => 4.5 * Math.sin(Math.PI * part) + 0.3,
    ),
  );
  const bun = `${sheet({ path: put(disc([6, -236], 70, 62)), fill, rim })}<path d="${put(coil.join(""))}" fill="#8a626a" opacity=".75"/>${sheet({ path: put(ribbon("-50 -200, 6 -188, 62 -200", () => 22)), fill: fade("0 #f28a6b, 1 #b0402f", { from: at([60, -220]), to: at([-60, -200]) }), rim, lift: 3 })}`;
  const hair =
    lock(
      head,
      "4 -206, -84 -200, -130 -138, -128 -56, -108 2",
      "4 -146, -44 -128, -84 -96, -102 -52, -107 1",
      4,
      shine,
      15,
      { ...soft, rim },
    ) +
    lock(head, "-4 -206, 84 -200, 132 -138, 130 -56, 110 2", "-4 -146, 46 -128, 86 -96, 104 -52, 109 1", 7, shine, 15, {
      ...soft,
      rim,
    });
  const lens = (side: number) => {
    const [x, y] = at([side * 46 + 3, 2]);
    return `<circle cx="${x}" cy="${y}" r="50" fill="#ffffff" fill-opacity=".12" stroke="#c9953f" stroke-width="8"/><circle cx="${x}" cy="${y - 1.5}" r="50" fill="none" stroke="#ffe0a0" stroke-width="2.500"/>`;
  };
  const wool = { light: "#8fd0c4", middle: "#3f9490", deep: "#1f5a64", stitch: "#174a54" };
  const roll = collar(wool);
  return close(
    `${backdrop("0 #1f6474, 0.5 #5fa8a4, 1 #b5dcc9")}${sun("#fffbe8", "#e3efd0", "#8fc4b8")}`,
    `${bun}${back}${pullover(wool)}${roll.back}${neck(head, tones)}${roll.front}${ear(head, tones, 1)}${ear(head, tones, -1)}${face(head, tones, { look: 4 })}${hair}${lens(-1)}${lens(1)}<path d="${put(ribbon("-5 -4, 3 -9, 11 -4", () => 5))}" fill="#c9953f"/>`,
  );
}

/** Uncle Chen, who laughs, with a moustache and a neckerchief. */
function chen(): Picture {
  const tones: Tones = {
    skin: "#dfa67e",
    blush: "#cf6a50",
    shadow: "#a5684e",
    light: "#ffdcb4",
    lip: "#b5604e",
    hair: "#4a4350",
    iris: "#5a3c2a",
    line: "#2c1c24",
  };
  const head = pose([482, 456], 1.4, 4);
  const { put, at } = head;
  const fill = fade("0 #a59caa, 0.5 #5f5666, 1 #332c3c", { from: [690, 170], to: [330, 560] });
  const shine = ["#c9c0c9", "#7f7684", "#332c3c"];
  const back = sheet({
    path: put(
      "M0 -204C-84 -202 -124 -156 -124 -74C-126 -44 -116 -10 -106 6L106 6C118 -10 128 -44 126 -74C126 -156 84 -202 0 -204Z",
    ),
    fill,
  });
  const temple = (side: number) =>
    lock(
      head,
      [
        [side * 96, -130],
        [side * 126, -90],
        [side * 124, -40],
        [side * 107, 6],
      ],
      [
        [side * 84, -120],
        [side * 100, -86],
        [side * 104, -44],
        [side * 106, 5],
      ],
      5 + side,
      shine,
      9,
      { fill, lift: 3, shadow: "#6b3a2c" },
    );
  const top = lock(
    head,
    "-112 -118, -88 -190, 10 -224, 92 -192, 116 -120",
    "-104 -110, -70 -140, 4 -152, 74 -142, 108 -112",
    8,
    shine,
    20,
    { fill, rim },
  );
  const cloth = `${sheet({ path: put(ribbon("-118 -66, -98 -122, 0 -150, 100 -124, 120 -68", (part) => 10 + 40 * Math.sin(Math.PI * part) ** 0.6)), fill: fade("0 #ffffff, 1 #e3cfc6", { from: at([110, -150]), to: at([-110, -70]) }), rim: { ...rim, color: "#ffffff" }, lift: 6, shadow: "#6b3a2c" })}<path d="${put(ribbon("-118 -66, -98 -122, 0 -150, 100 -124, 120 -68", (part) => 3 + 7 * Math.sin(Math.PI * part)))}" fill="#d2583f"/>`;
  const moustache = [-1, 1]
    .map((side) =>
      sheet({
        path: put(
          `M${side * 2} 53C${side * 20} 49 ${side * 42} 55 ${side * 56} 76C${side * 40} 74 ${side * 22} 71 ${side * 2} 64Z`,
        ),
        fill,
        rim: { ...rim, width: 2.4 },
        lift: 2,
        shadow: "#6b3a2c",
      }),
    )
    .join("");
  const laugh = [-1, 1].flatMap((side) => [
    ribbon(
      [
        [side * 85 + 2, 5],
        [side * 95, -2],
      ],
      (part) => 3.4 * Math.sin(Math.PI * (0.1 + 0.8 * part)),
    ),
    ribbon(
      [
        [side * 85 + 2, 12],
        [side * 96, 13],
      ],
      (part) => 3.4 * Math.sin(Math.PI * (0.1 + 0.8 * part)),
    ),
    ribbon(
      [
        [side * 48, 46],
        [side * 64, 66],
        [side * 62, 90],
      ],
      (part) => 3.2 * Math.sin(Math.PI * part),
    ),
  ]);
  return close(
    `${backdrop("0 #a5483a, 0.5 #e08a58, 1 #f9cf8a")}${sun("#fff6d8", "#fbd58c", "#f0a868")}`,
    `${back}${pullover({ light: "#fffaf0", middle: "#f0dfd0", deep: "#c9a898" })}${neck(head, tones, true)}${kerchief("#f28a6b", "#ad3b2b")}${ear(head, tones, 1)}${ear(head, tones, -1)}${face(head, tones, { look: -3, strong: true })}${moustache}<path d="${put(laugh.join(""))}" fill="#a0644c" opacity=".75"/>${top}${temple(-1)}${temple(1)}${cloth}`,
  );
}

/** Wren, in a felt hat, with a songbird. */
function wren(): Picture {
  const tones: Tones = {
    skin: "#f2c29e",
    blush: "#e07f66",
    shadow: "#c48468",
    light: "#ffe9d0",
    lip: "#c9685a",
    hair: "#a5653c",
    iris: "#4f7a5c",
    line: "#38221f",
  };
  const head = pose([478, 460], 1.34, -4);
  const { put, at } = head;
  const fill = fade("0 #eab47c, 0.5 #b5743f, 1 #74432a", { from: [690, 200], to: [320, 800] });
  const shine = ["#f4cf9c", "#d99c60", "#8a5430", "#c9884c"];
  const soft = { fill, lift: 6, shadow: "#6b3a24" };
  const back = sheet({
    path: put(
      "M0 -200C-90 -198 -136 -150 -142 -60C-150 40 -160 130 -150 210L150 210C160 130 150 40 142 -60C136 -150 90 -198 0 -200Z",
    ),
    fill,
  });
  const braid = (side: number) =>
    lock(
      head,
      [
        [side * 60, -150],
        [side * 130, -90],
        [side * 138, 10],
        [side * 150, 110],
        [side * 146, 200],
        [side * 112, 280],
      ],
      [
        [side * 50, -130],
        [side * 96, -60],
        [side * 100, 20],
        [side * 98, 110],
        [side * 92, 200],
        [side * 111, 280],
      ],
      6 + side,
      shine,
      16,
      { ...soft, ...(side > 0 && { rim }) },
    );
  const { between, next } = random(5);
  const freckles = Array.from({ length: 26 }, () => {
    const [x, y] = at([(next() > 0.5 ? 1 : -1) * between(10, 76), between(24, 50)]);
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${between(1.8, 3.4).toFixed(1)}" fill="#b0623f" opacity=".55"/>`;
  });
  const felt = (path: string, from: Point, to: Point) =>
    sheet({
      path: put(path),
      fill: fade("0 #a9c08a, 0.5 #6f8f60, 1 #3f5f48", { from: at(from), to: at(to) }),
      rim: { ...rim, color: "#f4f6d0" },
      lift: 7,
      shadow: "#4a3020",
    });
  const hat = `${felt("M-118 -104C-112 -200 -84 -254 4 -256C92 -254 116 -200 122 -104Z", [100, -250], [-100, -100])}${sheet({ path: put(ribbon("-119 -118, -60 -132, 4 -136, 66 -132, 123 -118", () => 28)), fill: "#c64e39" })}${felt("M-120 -108C-60 -128 64 -128 124 -108C164 -92 190 -66 196 -46C110 -84 -104 -84 -190 -46C-184 -66 -160 -92 -120 -108Z", [180, -110], [-170, -60])}`;
  const [x, y] = at([70, -252]);
  const wool = { light: "#fff3dc", middle: "#ecd2ac", deep: "#b98f68", stitch: "#9a7250" };
  const roll = collar(wool);
  return close(
    `${backdrop("0 #6f9a78, 0.5 #b5cc98, 1 #eef0c0")}${sun("#fffdea", "#f2efba", "#c4d49a")}`,
    `${back}${pullover(wool)}${roll.back}${neck(head, tones)}${roll.front}${face(head, tones, { look: 4, under: freckles.join("") })}${braid(-1)}${braid(1)}${hat}${songbird([x, y], 0.72, [mix("#8f9aac", "#ffffff", 0.2), "#4a5468"], "#fffaf0")}`,
  );
}

/** Lumi, before warm lights. */
function lumi(): Picture {
  const tones: Tones = {
    skin: "#f3c3a0",
    blush: "#ea8068",
    shadow: "#c98872",
    light: "#fff0d8",
    lip: "#d0604f",
    hair: "#a9584e",
    iris: "#4a7f96",
    line: "#3a2434",
  };
  const head = pose([482, 456], 1.38, -6);
  const { put, at } = head;
  const fill = fade("0 #ffd2b4, 0.45 #f09a82, 1 #a94f62", { from: [690, 170], to: [330, 640] });
  const shine = ["#ffe6d0", "#ffc0a0", "#c96a68", "#a94f62"];
  const soft = { fill, lift: 5, shadow: "#7a4450" };
  const back = sheet({
    path: put(
      "M0 -212C-90 -210 -136 -158 -140 -70C-146 -10 -150 40 -122 74C-96 100 96 100 122 74C150 40 146 -10 140 -70C136 -158 90 -210 0 -212Z",
    ),
    fill,
  });
  const left = lock(
    head,
    "-20 -206, -100 -192, -142 -120, -136 -50, -152 10, -118 72",
    "-16 -196, -50 -128, -92 -84, -99 -30, -106 20, -117 71",
    4,
    shine,
    14,
    soft,
  );
  const right = lock(
    head,
    "-40 -200, 40 -238, 116 -190, 138 -110, 134 -40, 152 16, 120 74",
    "-44 -190, -60 -104, 26 -70, 90 -66, 102 -26, 106 20, 119 73",
    8,
    shine,
    24,
    { ...soft, rim },
  );
  const pin = place(spark([0, 0], 34), at([96, -120]), { turn: 12 });
  const wool = { light: "#8fa6d9", middle: "#5a70b0", deep: "#33437c", stitch: "#2a386c" };
  const roll = collar(wool);
  const lights = [
    [150, 240, 15],
    [850, 190, 19],
    [890, 560, 13],
    [100, 600, 18],
    [230, 90, 11],
  ].map(([x, y, size]) => `${pool([x!, y!], size! * 2.6)}<path d="${spark([x!, y!], size!)}" fill="#fffbe6"/>`);
  return close(
    `${backdrop("0 #3f4f8f, 0.45 #8f84b4, 1 #f0b8a4")}${sun("#fffdf0", "#ffe3a8", "#f4b890")}${lights.join("")}`,
    `${back}${pullover(wool)}${roll.back}${neck(head, tones)}${roll.front}${face(head, tones, { look: 4 })}${left}${right}${sheet({ path: pin, fill: "#fff0b8", lift: 4, shadow: "#7a4450" })}`,
  );
}

const small = (svg: string): Picture => ({
  width: 384,
  height: 384,
  format: "webp",
  quality: 0.86,
  svg: svg + paper(384, 384, 0.1),
});

/** A paper boat, for people who don't show their face. */
function boat(): Picture {
  const on = (path: string) => place(path, [192, 270], { scale: 1.5, turn: -3 });
  const waves = Array.from(
    { length: 15 },
    (_, i) => `M${(i * 97) % 340} ${290 + i * 6}q${20 + i} -5 ${40 + 2 * i} 0q${-20 - i} 5 ${-40 - 2 * i} 0Z`,
  );
  return small(`${backdrop("0 #1d2756, 0.16 #4a5590, 0.21 #a98fb0, 1 #a98fb0")}${sheet({ path: disc([250, 120], 58), fill: fade("0 #fffbef, 1 #ffe2ba", { from: [230, 60], to: [270, 180] }) })}
    <path d="M0 262H384V384H0Z" fill="#2f3d78"/><path d="${waves.join("")}" fill="#ffe2ba" opacity=".55"/>
    ${sheet({ path: on("M-62 -16L62 -16L36 18L-40 18ZM-4 -16L-2 -74L40 -18Z"), fill: fade("0 #f28a6b, 1 #b0402f", { from: [240, 170], to: [140, 290] }), rim: { ...rim, width: 3 } })}`);
}

function robin(): Picture {
  return small(`${backdrop("0 #a9c3d6, 0.2 #dfe6e8, 0.3 #f6e9dc, 1 #f6e9dc")}${sheet({ path: disc([120, 120], 60), fill: "#fffdf4" })}
    ${sheet({ path: ribbon("-20 330, 110 300, 250 306, 410 262", (part) => 24 - 12 * part), fill: fade("0 #ffffff, 0.5 #8a6a60, 1 #5a4048", { from: [0, 282], to: [0, 322] }) })}
    ${songbird([190, 232], 1.9, ["#9a7f74", "#5a4650"], "#e0664c")}`);
}

function umbrella(): Picture {
  const drops = Array.from({ length: 34 }, (_, i) => `M${(i * 71) % 400} ${(i * 113) % 380}l-5 22`);
  const panel = (from: number, to: number, color: string) =>
    `<path d="M192 86C${192 + from * 0.7} 96 ${192 + from} 150 ${192 + from} 214Q${192 + (from + to) / 2} 188 ${192 + to} 214C${192 + to} 150 ${192 + to * 0.7} 96 192 86Z" fill="${color}"/>`;
  return small(`${backdrop("0 #5f7c98, 0.3 #a9b9c6, 1 #a9b9c6")}<path d="${drops.join("")}" stroke="#eaf2f8" stroke-width="3" opacity=".6"/>
    <path d="M192 80V300C192 338 240 338 240 304" fill="none" stroke="#4a3444" stroke-width="10" stroke-linecap="round"/>
    ${panel(-140, -74, "#b0402f")}${panel(-74, 0, "#d9563f")}${panel(0, 74, "#ea7659")}${panel(74, 140, "#f4937a")}<path d="M186 68H198V90H186Z" fill="#4a3444"/>`);
}

function evening(): Picture {
  return small(`${backdrop("0 #8a5f98, 0.12 #e08a80, 0.24 #ffc890, 1 #ffc890")}${sheet({ path: disc([236, 170], 74), fill: fade("0 #fffdf0, 1 #ffe39c", { from: [236, 90], to: [236, 250] }) })}
    ${sheet({ path: "M-20 320C90 286 260 290 410 330L410 410L-20 410Z", fill: fade("0 #6b3f60, 1 #2f1c38", { from: [0, 290], to: [0, 384] }) })}${companion("cat", [168, 316], { scale: 0.66, coat: ["#7a5068", "#2a1a34"], glow: "#ffd9a0", wears: "bow" })}`);
}

function seedling(): Picture {
  return small(
    `${backdrop("0 #c9dcb8, 0.3 #f4efcc, 1 #f4efcc")}${pot([192, 336], 124, leaves([192, 222], 9, 150, "#a9d08a", "#3f7a5c", 5, 62))}`,
  );
}

/** Everybody's first being, those of the demo account, and the people around it. */
export const faces: Record<string, () => Picture> = {
  lumi,
  mira,
  juno,
  chen,
  wren,
  boat,
  robin,
  umbrella,
  evening,
  seedling,
};
