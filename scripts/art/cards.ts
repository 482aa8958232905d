import { companion, paperCrane } from "./animals";
import { contour, disc, fade, mix, paper, place, ribbon, sheet, type Picture, type Point } from "./paint";
import { backdrop, cumulus, halo, haze, shine, spark, stars, streaks, under, water } from "./scene";

const W = 1080;
const H = 1620;

const card = (svg: string): Picture => ({ width: W, height: H, format: "png", svg: svg + paper(W, H, 0.1) });

/** Light that a lamp throws to one side, wider and weaker the farther it gets. */
export function beam(lamp: Point, to: Point, width: number, opacity: number): string {
  const { paint, defs } = fade(`0 #fff3cf ${opacity}, 0.5 #ffe6bd ${opacity * 0.4}, 1 #ffdcb0 0`, { from: lamp, to });
  const [dx, dy] = [to[0] - lamp[0], to[1] - lamp[1]];
  const long = Math.hypot(dx, dy);
  const [x, y] = [(-dy / long) * width, (dx / long) * width];
  return `${defs}<path d="M${lamp[0] + x * 0.06} ${lamp[1] + y * 0.06}L${to[0] + x} ${to[1] + y}L${to[0] - x} ${to[1] - y}L${lamp[0] - x * 0.06} ${lamp[1] - y * 0.06}Z" fill="${paint}" style="filter:blur(7px)"/>`;
}

/** A lighthouse after the storm, and a cat that waits for the ships. */
function lighthouse(): Picture {
  const lamp: Point = [716, 452];
  const rim = { color: "#ffd9b8", toward: [-0.9, -0.3] as Point, width: 4 };
  const tower = "M652 1080L676 520L756 520L780 1080Z";
  const band = (top: number, bottom: number) => {
    const edge = (y: number) => 40 + (24 * (y - 520)) / 560;
    return `M${716 - edge(top)} ${top}L${716 + edge(top)} ${top}L${716 + edge(bottom)} ${bottom}L${716 - edge(bottom)} ${bottom}Z`;
  };
  const island = contour("380 1150, 470 1112, 560 1080, 650 1058, 790 1060, 880 1084, 980 1120, 1140 1150", 4, 9);
  const shore = contour("-60 1330, 80 1338, 240 1350, 400 1372, 520 1420, 610 1500, 700 1680", 8, 7);
  const rock = (line: Point[], top: string, foot: string, from: number) =>
    sheet({
      path: under(line),
      fill: fade(`0 ${top}, 1 ${foot}`, { from: [0, from], to: [0, from + 260] }),
      shades: [{ color: "#f3b79a", opacity: 0.5, from: [700, from], to: [420, from + 200], stops: "0 0.6, 1 0" }],
      rim: { color: "#ffdcbc", toward: [0.3, -0.9], width: 4, lamp: [...lamp, 1300] },
    });
  return card(`${backdrop("0 #1d2748, 0.3 #37426f, 0.55 #75648f, 0.74 #cf8f92, 0.86 #f3bd98, 1 #f9d3a6", 0, 1140)}
    ${stars(150, 760, lamp, 5)}<path d="${spark([180, 210], 12)}${spark([420, 120], 8)}${spark([944, 190], 10)}" fill="#fff6e2"/>
    ${streaks("210 690 330 20, 900 770 300 16, 330 860 260 14, 980 910 240 12, 160 960 300 12", "#6d5a86", "#e7a594", 0.72)}
    ${beam(lamp, [-220, 300], 230, 0.8)}${beam(lamp, [1400, 560], 170, 0.62)}
    ${water(1120, { stops: "0 #d79c9a, 0.18 #8f759c, 0.5 #4c4d7c, 1 #232b52", dark: "#2a2f5a", light: "#c7a2b4", glitter: "#ffe2b8", path: 720, to: H })}
    ${sheet({ path: tower, fill: fade("0 #fff3e2, 0.5 #f0d6cd, 1 #a98aa6", { from: [660, 0], to: [790, 0] }), rim })}
    ${[
      [600, 690],
      [800, 900],
    ]
      .map(([top, bottom]) =>
        sheet({
          path: band(top!, bottom!),
          fill: fade("0 #dc6a50, 0.5 #c64e39, 1 #7e3342", { from: [660, 0], to: [790, 0] }),
        }),
      )
      .join("")}
    <path d="M708 742h18v34h-18ZM708 952h18v38h-18Z" fill="#ffd894"/>
    <g clip-path="url(#aboveWater)"><clipPath id="aboveWater"><path d="M0 0H${W}V1150H0Z"/></clipPath>${rock(island, "#6d5378", "#3a3358", 1050)}</g>
    ${haze([720, 1152], 420, 12, "#ffe0c2", 0.5, 8)}
    ${sheet({ path: "M660 506L772 506L766 526L666 526Z", fill: "#5a3f5c", rim })}
    ${shine(lamp, 190, "#ffe2a6", 0.75)}
    ${sheet({ path: "M682 410L750 410L754 506L678 506Z", fill: fade("0 #fff8dc, 1 #ffd48a", { from: [0, 410], to: [0, 506] }) })}
    <path d="M699 410h4v96h-4ZM729 410h4v96h-4Z" fill="#6b4a5c" opacity=".7"/>
    ${sheet({ path: "M670 412C684 372 704 352 716 336C728 352 748 372 762 412Z", fill: fade("0 #e2735a, 1 #8d3540", { from: [680, 360], to: [760, 412] }), rim })}
    ${sheet({ path: place("M-62 -16L62 -16L36 18L-40 18ZM-4 -16L-2 -74L40 -18Z", [590, 1352], { turn: -4 }), fill: fade("0 #fff6ea, 1 #c9a9b8", { from: [550, 1290], to: [630, 1370] }), rim: { color: "#ffffff", toward: [0.7, -0.6], width: 2.5 } })}
    ${haze([592, 1374], 74, 7, "#232b52", 0.5, 5)}
    ${rock(shore, "#5d4a70", "#211e3c", 1330)}
    ${companion("cat", [262, 1372], { scale: 0.98, coat: ["#5a4668", "#1f1a34"], glow: "#ffdcb4", wears: "bow", shadow: "#17142c" })}`);
}

/** A train carriage, 420 long. Its wheels stand on `at`. */
export function carriage(at: Point, turn: number, scale: number, isFirst = false): string {
  const on = (path: string) => place(path, at, { turn, scale });
  const body = isFirst
    ? "M-206 -24L-206 -150C-206 -168 -196 -176 -180 -176L90 -176C160 -176 206 -120 214 -24Z"
    : "M-206 -24L-206 -150C-206 -168 -196 -176 -180 -176L180 -176C196 -176 206 -168 206 -150L206 -24Z";
  const lights = Array.from({ length: isFirst ? 4 : 6 }, (_, i) => {
    const x = -178 + i * 61;
    return `M${x} -136C${x} -142 ${x + 4} -146 ${x + 10} -146L${x + 36} -146C${x + 42} -146 ${x + 46} -142 ${x + 46} -136L${x + 46} -84L${x} -84Z`;
  });
  const windows = lights.join("") + (isFirst ? "M78 -146L96 -146C126 -142 150 -118 162 -84L78 -84Z" : "");
  const wheels = [-140, -84, 84, 140].map((x) => disc([x, -16], 17)).join("");
  const from: Point = [at[0], at[1] - 176 * scale];
  return `<path d="${on(wheels)}" fill="#17162f"/>
    ${sheet({
      path: on(body),
      fill: fade("0 #46568c, 0.5 #2f3a69, 1 #1d2246", { from, to: at }),
      rim: { color: "#dfe0ff", toward: [0.3, -0.9], width: 4 },
    })}
    <path d="${on(windows)}" fill="#ffcf86" style="filter:blur(${(12 * scale).toFixed(0)}px)" opacity=".8"/>
    ${sheet({ path: on(windows), fill: fade("0 #fff0c4, 1 #ffbf73", { from, to: at }) })}
    <path d="${on(`M-206 -66L206 -66L${isFirst ? 209 : 206} -50L-206 -50Z`)}" fill="#c64e39"/>`;
}

/** A night train that runs above the clouds. */
function nightTrain(): Picture {
  const moon: Point = [742, 404];
  const crane = paperCrane.map(([path, light]) =>
    sheet({
      path: place(path, [262, 640], { scale: 0.44, turn: -10, flip: true }),
      fill: mix("#a04238", "#ffb596", light),
    }),
  );
  const track = "-60 1210, 200 1150, 500 1070, 800 970, 1140 840";
  return card(`${backdrop("0 #141a3c, 0.3 #27305f, 0.58 #574f8a, 0.78 #a9789f, 1 #eab0a0")}
    ${halo("0 #fff8e4 0.9, 0.2 #ffe9c8 0.5, 0.5 #c9a5c8 0.2, 1 #c9a5c8 0", moon, 640)}
    ${stars(230, 1050, moon, 9)}<path d="${spark([150, 330], 14)}${spark([420, 190], 10)}${spark([960, 700], 12)}${spark([520, 560], 8)}${spark([92, 780], 9)}" fill="#fff6e2"/>
    ${sheet({ path: disc(moon, 150), fill: fade("0 #fffbef, 1 #ffe2ba", { from: [700, 260], to: [800, 560] }), shades: [{ color: "#e3b4ac", opacity: 0.55, around: [820, 480], radius: 190, stops: "0 0.8, 1 0" }] })}
    ${streaks("250 470 300 14, 900 560 260 12, 620 720 260 12", "#5f5790", "#d7a7bb", 0.6)}
    ${crane.join("")}
    ${cumulus([120, 1230], 620, 4, "#c8a0bd", "#65588f")}${cumulus([980, 1120], 560, 7, "#d9adbd", "#6f5f96")}
    <path d="${ribbon(track, () => 9)}" fill="#ffe2b4"/><path d="${ribbon(track, () => 34)}" fill="#ffd9a0" opacity=".35" style="filter:blur(14px)"/>
    ${beam([868, 884], [1280, 690], 120, 0.85)}
    ${carriage([-18, 1186], -12.5, 0.86)}${carriage([338, 1100], -14.5, 0.86)}${carriage([688, 996], -17.5, 0.86, true)}
    ${shine([872, 884], 46, "#fff0c0", 0.95)}
    ${cumulus([420, 1380], 900, 11, "#f3cfc6", "#8d74a4")}${cumulus([1010, 1420], 760, 13, "#efc5c0", "#82699c")}
    ${cumulus([60, 1520], 800, 17, "#fbe0d0", "#a283ac")}${cumulus([700, 1640], 1100, 19, "#fde8d8", "#b08fb2")}`);
}

/** The pictures of the theater's own character cards. */
export const cards: Record<string, () => Picture> = { lighthouse, "night-train": nightTrain };
