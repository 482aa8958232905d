import { companion } from "../animals";
import { contour, disc, mix, sheet, type Picture, type Point } from "../paint";
import { tree } from "../plants";
import { halo, haze, land, stars, streaks } from "../scene";
import { board, cup, leaves, pot, slab, steam } from "../things";
import { behind, photo } from "./photo";

type Hour = {
  sky: string;
  /** The colour that the light gives to everything outside. */
  tint: string;
  tinted: number;
  light: string;
  sun: Point;
  windows?: number;
  /** Where the cat sits; absent when it isn't there. */
  cat?: number;
  tea?: boolean;
};

const hours: Record<string, Hour> = {
  "06": {
    sky: "0 #4a5a8c, 0.4 #8f83ac, 0.7 #e9a9a0, 1 #ffd0ac",
    tint: "#5a5a8c",
    tinted: 0.55,
    light: "#ffe0c4",
    sun: [150, 470],
    windows: 2,
  },
  "08": {
    sky: "0 #8fb0d0, 0.5 #d3d3d9, 0.8 #fbdcb8, 1 #ffe9c8",
    tint: "#c9a8a4",
    tinted: 0.3,
    light: "#fff0cc",
    sun: [230, 330],
    tea: true,
  },
  "10": {
    sky: "0 #86bcdc, 0.6 #cfe6e8, 1 #f6f4dc",
    tint: "#fff6d8",
    tinted: 0.12,
    light: "#fffbe6",
    sun: [350, 200],
    cat: 300,
  },
  "12": {
    sky: "0 #6fb0dc, 0.6 #b5dcec, 1 #e6f4ee",
    tint: "#ffffff",
    tinted: 0.1,
    light: "#ffffff",
    sun: [540, 120],
    cat: 460,
  },
  "14": {
    sky: "0 #8a9cb0, 0.5 #b0bcc6, 1 #d9dcda",
    tint: "#8f9cac",
    tinted: 0.45,
    light: "#eef2f4",
    sun: [700, -300],
    cat: 660,
  },
  "16": {
    sky: "0 #84b0d0, 0.5 #d9e0d8, 1 #fbe6bc",
    tint: "#ffe6ac",
    tinted: 0.2,
    light: "#fff3cc",
    sun: [800, 250],
    tea: true,
  },
  "18": {
    sky: "0 #7f78ac, 0.35 #d98f94, 0.7 #ffb078, 1 #ffd899",
    tint: "#d9705c",
    tinted: 0.38,
    light: "#ffdca0",
    sun: [880, 400],
    cat: 740,
  },
  "20": {
    sky: "0 #2f3a70, 0.5 #6b5f98, 0.85 #c98f9c, 1 #e0a898",
    tint: "#3f3f78",
    tinted: 0.62,
    light: "#d9c4dc",
    sun: [960, 900],
    windows: 4,
    cat: 340,
  },
  "22": {
    sky: "0 #141b42, 0.6 #2f3a70, 1 #5a5a90",
    tint: "#1f2654",
    tinted: 0.78,
    light: "#a9b0dc",
    sun: [330, 190],
    windows: 3,
  },
};

/** The same window at different hours: only the light, the weather and the cat change. */
function view({ sky, tint, tinted, light, sun, windows = 0, cat, tea }: Hour): Picture {
  const isNight = windows === 3;
  const under = (color: string) => mix(color, tint, tinted);
  const air = { mist: under("#dfe6cc"), warm: light, edge: light, lamp: sun, reach: 700 };
  const far = contour("-60 440, 200 396, 440 436, 720 384, 1140 430", 4, 8);
  const near = contour("-60 520, 260 500, 600 530, 900 494, 1140 520", 11, 7);
  const houses = Array.from({ length: 9 }, (_, i) => {
    const [x, top] = [i * 124 - 30, 530 + ((i * 47) % 70)];
    const panes = [0, 1, 2].map((pane) => {
      const isLit = windows > 0 && (i + pane * 2) % 5 < windows - 1;
      return `<path d="${slab(x + 18 + pane * 30, top + 28, 16, 24)}" fill="${isLit ? "#ffd58c" : under("#7f9cac")}"/>`;
    });
    return `${sheet({ path: slab(x, top, 112, 300), fill: under(["#f4dcc4", "#e9c4b0", "#f0e4d0"][i % 3]!) })}${sheet({ path: `M${x - 10} ${top + 4}L${x + 56} ${top - 50}L${x + 122} ${top + 4}Z`, fill: under(i % 4 === 1 ? "#c64e39" : "#a86a60"), rim: { color: light, toward: [sun[0] < 540 ? -0.5 : 0.5, -0.8], width: 3, opacity: 0.7 } })}${panes.join("")}`;
  });
  const tower = `${sheet({ path: slab(628, 390, 62, 260), fill: under("#f4e4d0") })}${sheet({ path: "M616 394L659 280L702 394Z", fill: under("#5f8f88"), rim: { color: light, toward: [0, -1], width: 3 } })}<path d="${disc([659, 430], 16)}" fill="${windows ? "#ffe0a0" : under("#fffaf0")}"/>`;
  const rainy =
    sun[1] < 0
      ? `<path d="${Array.from({ length: 70 }, (_, i) => `M${(i * 197) % 1100} ${(i * 131) % 640}l-9 42`).join("")}" stroke="#eef4f8" stroke-width="2.500" opacity=".6"/>`
      : "";
  const frame = [mix("#fffaf2", tint, tinted * 0.62), mix("#cdb4ac", tint, tinted * 0.7)] as const;
  return photo(
    `${behind(sky, 0, 560)}${isNight ? stars(170, 420, sun, 6) : ""}${halo(`0 ${light} 0.9, 0.3 ${light} 0.4, 1 ${light} 0`, sun, isNight ? 240 : 420, 560)}${sheet({ path: disc(sun, isNight ? 44 : 56), fill: mix(light, "#ffffff", 0.6) })}
    ${isNight ? "" : streaks("240 130 240 14, 800 90 260 14, 620 260 220 11", mix(light, tint, 0.35), light, 0.7)}
    ${land(far, under("#a9cba0"), under("#7fa888"), 160, air)}${haze([540, 470], 600, 20, light, 0.3)}${land(near, under("#8fb98a"), under("#5f9070"), 240, air)}
    ${sheet({ path: tree([880, 600], 250, 5) + tree([60, 610], 210, 7), fill: under("#6fa072"), rim: { color: light, toward: [sun[0] < 540 ? -0.6 : 0.6, -0.7], width: 3 } })}${tower}${houses.join("")}${rainy}
    ${board(526, -20, 28, 740, ...frame)}${board(-20, 206, 1120, 22, ...frame)}${board(-20, -20, 60, 860, ...frame)}${board(1040, -20, 60, 860, ...frame)}${board(-20, 678, 1120, 170, ...frame, 12)}
    ${pot([926, 744], 96, leaves([926, 660], 11, 150, mix("#a3cf92", tint, tinted * 0.6), mix("#3f7a5c", tint, tinted * 0.6), 5, 62), { light: mix("#f08464", tint, tinted * 0.5), dark: mix("#a93c2d", tint, tinted * 0.5) })}
    ${cat ? companion("cat", [cat, 740], { scale: 0.92, flip: cat > 540, coat: [mix("#f8bd84", tint, tinted * 0.5), mix("#a8583c", tint, tinted * 0.5)], glow: light, toward: [sun[0] < cat ? -0.7 : 0.7, -0.7], wears: "bow", shadow: frame[1] }) : ""}
    ${tea ? steam([250, 640], 130, 13, 0.7, 10) + cup([246, 736], { light: "#fff6e6", dark: "#c9a08c" }) : ""}`,
  );
}

export const views = Object.fromEntries(
  Object.entries(hours).map(([hour, light]) => [`view-${hour}`, () => view(light)]),
);
