import { companion } from "../animals";
import { contour, fade, groundAt, random, ribbon, sheet, type Point } from "../paint";
import { background, backdrop, H, halo, haze, land, shine, spark, stars, under, type Air } from "../scene";
import { fir } from "./mist";

/** A glowing tent and a fire under a wide sky of stars. */
export function night() {
  const air: Air = { mist: "#5d7fa6", warm: "#a9c6e0", edge: "#d6e6f2", lamp: [640, 1150], reach: 900 };
  const { between, next } = random(33);
  // The Milky Way: stars crowd along a slanting line.
  const way = Array.from({ length: 620 }, () => {
    const along = next();
    const off = (next() + next() + next() - 1.5) * 210 * (0.6 + 0.5 * Math.sin(Math.PI * along));
    const [x, y] = [120 + 860 * along + off * 0.8, 1220 - 1260 * along + off * 0.55];
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${(0.8 + 2.6 * next() ** 5).toFixed(1)}" opacity="${between(0.25, 0.95).toFixed(2)}"/>`;
  });
  const glowing = (width: number, color: string, opacity: number, blur: number) =>
    `<path d="${ribbon("60 1300, 330 900, 560 600, 820 260, 1040 -80", (p) => width * (0.55 + 0.5 * Math.sin(Math.PI * p)))}" fill="${color}" opacity="${opacity}" style="filter:blur(${blur}px)"/>`;
  const far = contour(
    "-60 1290, 130 1200, 270 1110, 400 1220, 560 1270, 740 1160, 860 1080, 980 1190, 1140 1250",
    6,
    14,
  );
  const mid = contour("-60 1490, 260 1440, 560 1510, 860 1430, 1140 1480", 13, 10);
  const ground = contour("-60 1900, 240 1930, 520 1930, 800 1900, 1140 1910", 27, 6);
  const firs = (line: Point[], spots: [number, number][], top: string, foot: string, y: number) =>
    sheet({
      path: spots.map(([x, size]) => fir([x, groundAt(line, Math.max(0, x)) + size * 0.14], size)).join(""),
      fill: fade(`0 ${top}, 1 ${foot}`, { from: [0, y - 300], to: [0, y] }),
      rim: { color: "#cfe2f2", toward: [0.3, -0.9], width: 2.4, opacity: 0.5 },
    });
  const back = Array.from({ length: 17 }, (_, i): [number, number] => [
    -20 + i * 70 + between(-20, 20),
    between(130, 230),
  ]);
  const front: [number, number][] = [
    [960, 560],
    [1060, 760],
    [870, 400],
    [20, 520],
    [110, 360],
  ];
  const foot = groundAt(ground, 700) + 26;
  const tent = `${shine([700, foot - 140], 330, "#ff9a5e", 0.4)}
    ${sheet({ path: `M690 ${foot - 330}L960 ${foot - 24}L880 ${foot + 6}L690 ${foot + 8}Z`, fill: fade("0 #d65f42, 1 #8a3138", { from: [690, foot - 300], to: [960, foot] }), rim: { color: "#ffd0b0", toward: [0.5, -0.8], width: 3 } })}
    ${sheet({
      path: `M690 ${foot - 330}L470 ${foot + 8}L880 ${foot + 8}Z`,
      fill: fade("0 #f08a5c, 0.5 #ffc47e, 1 #ffdf9f", { from: [690, foot - 330], to: [660, foot + 10] }),
      shades: [
        { color: "#c64e39", opacity: 0.75, around: [672, foot - 40], radius: 330, stops: "0 0, 0.45 0.08, 1 0.9" },
      ],
      rim: { color: "#ffe9c9", toward: [-0.5, -0.8], width: 4 },
    })}
    <path d="M690 ${foot - 250}L632 ${foot + 8}L742 ${foot + 8}Z" fill="#fff3cc"/><path d="M690 ${foot - 250}L632 ${foot + 8}L606 ${foot + 8}C650 ${foot - 90} 676 ${foot - 170} 690 ${foot - 250}ZM690 ${foot - 250}L742 ${foot + 8}L768 ${foot + 8}C726 ${foot - 90} 700 ${foot - 170} 690 ${foot - 250}Z" fill="#c64e39"/>`;
  const lawn = sheet({
    path: under(ground),
    fill: fade("0 #3d5c80, 0.4 #263f63, 1 #14223f", { from: [0, 1890], to: [0, H] }),
    shades: [{ color: "#ffb27a", opacity: 0.75, around: [680, 1960], radius: 430, stops: "0 0.8, 0.5 0.3, 1 0" }],
    rim: { color: "#cfe2f2", toward: [0.2, -1], width: 3, opacity: 0.7 },
  });
  return background(
    `${backdrop("0 #101a38, 0.26 #1c3059, 0.44 #34567f, 0.56 #6d93b0, 1 #6d93b0")}${halo("0 #e9f2ee 0.45, 0.5 #b9d2de 0.14, 1 #b9d2de 0", [600, 1280], 760)}
    ${glowing(420, "#5f7fc0", 0.3, 60)}${glowing(200, "#b3b5e0", 0.26, 44)}${glowing(70, "#ffe6d0", 0.28, 26)}${stars(200, 1200, [-900, 900], 5)}<g fill="#fff9ea">${way.join("")}</g>
    <path d="${spark([170, 330], 15)}${spark([330, 170], 10)}${spark([930, 640], 14)}${spark([760, 820], 9)}" fill="#fff6df"/>
    ${land(far, "#5b7fa4", "#3f628a", 240, air)}${haze([500, 1430], 560, 30, "#a9c6d6", 0.45)}${firs(mid, back, "#2f5277", "#5f86a4", 1500)}${land(mid, "#476d93", "#2c4d74", 460, air)}
    ${haze([500, 1850], 620, 60, "#7fa2bd", 0.4, 36)}${firs(ground, front, "#162a4b", "#2c4a70", 1900)}${lawn}${tent}
    ${companion("bear", [270, 1972], { scale: 1.02, coat: ["#a5826e", "#33334f"], glow: "#ffcf9c", wears: "scarf", shadow: "#0f1a33" })}`,
    0.13,
    "#f2f2f4",
  );
}
