import { companion } from "../animals";
import { disc, fade, mix, place, random, ribbon, sheet, type Point } from "../paint";
import { background, backdrop, dim, W } from "../scene";

/** The house across the street at dusk: a grid of windows, most of them with something in it. */
export function grid() {
  const { between, next } = random(23);
  const [cell, first, story] = [318, 90, 390];
  const lit: [string, string][] = [
    ["#ffe9b8", "#f5b36f"],
    ["#fff1cf", "#f2c48b"],
    ["#ffd9a8", "#e88f68"],
  ];
  const dark: [string, string] = ["#6f86a6", "#3d5173"];
  // One letter for each window, in rows as in the picture: a lamp, books, a plant, curtains, or "d" for dark.
  const evenings = ["dlp", "cdl", "ldb", "pld", "Cdl", "lcd"];
  const inside = (kind: string, [x, y]: Point, w: number, h: number): string => {
    const foot = y + h;
    if (kind === "p") {
      const leaves = [-58, -30, -6, 20, 48].map((turn, i) =>
        place("M0 0C-26 -30 -22 -92 0 -124C22 -92 26 -30 0 0Z", [x + w * 0.66, foot - 44], {
          turn,
          scale: 0.8 + (i % 2) * 0.2,
        }),
      );
      return `<path d="${leaves.join("")}" fill="#5b7a68"/><path d="M${x + w * 0.66 - 34} ${foot - 50}h68l-10 50h-48Z" fill="#c66b52"/>`;
    }
    if (kind === "b") {
      const books = Array.from({ length: 8 }, (_, i) => {
        const tall = between(64, 100);
        return `<rect x="${x + 24 + i * 20}" y="${foot - tall}" width="17" height="${tall}" fill="${["#8a5a6c", "#5f7a92", "#d99a72", "#70836a"][i % 4]}"/>`;
      });
      return books.join("");
    }
    if (kind === "l")
      return `<path d="M${x + w * 0.3} ${y}V${y + 84}" stroke="#7a4c44" stroke-width="4"/><path d="M${x + w * 0.3 - 44} ${y + 122}q10 -40 44 -42q34 2 44 42Z" fill="#b9573f"/><ellipse cx="${x + w * 0.3}" cy="${y + 130}" rx="80" ry="50" fill="#fffbe6" opacity=".7" style="filter:blur(16px)"/>`;
    return "";
  };
  const windows = evenings.flatMap((row, r) =>
    Array.from(row, (kind, c) => {
      const [x, y] = [first + c * cell, 60 + r * story];
      const [w, h] = [cell - 2 * 32 + 10, 258];
      const glows = kind !== "d";
      const [top, foot] = glows ? lit[(r + c) % 3]! : dark;
      const pane = `M${x} ${y}H${x + w}V${y + h}H${x}Z`;
      const id = `pane${r}${c}`;
      const drape =
        kind === "c" || kind === "C"
          ? [0, 1].map((side) => {
              const at = (part: number) => (side ? x + w - part : x + part);
              return `<path d="M${at(0)} ${y}L${at(66)} ${y}C${at(62)} ${y + 110} ${at(40)} ${y + 180} ${at(22)} ${y + h}L${at(0)} ${y + h}Z" fill="${kind === "C" ? "#c64e39" : "#e9cfc3"}" opacity=".92"/><path d="M${at(24)} ${y}C${at(24)} ${y + 110} ${at(16)} ${y + 180} ${at(8)} ${y + h}M${at(46)} ${y}C${at(44)} ${y + 110} ${at(28)} ${y + 180} ${at(15)} ${y + h}" stroke="#7a2f2a" stroke-width="4" fill="none" opacity=".25"/>`;
            })
          : [];
      const sky = glows
        ? ""
        : `<path d="M${x - 20} ${y + h}L${x + w * 0.5} ${y}L${x + w * 0.75} ${y}L${x + w * 0.2} ${y + h}Z" fill="#c9d6e6" opacity=".2"/>`;
      const glow_ = glows
        ? `<ellipse cx="${x + w / 2}" cy="${y + h / 2}" rx="${w * 0.78}" ry="${h * 0.8}" fill="#ffc88a" opacity=".2" style="filter:blur(30px)"/>`
        : "";
      const sill = sheet({
        path: `M${x - 26} ${y + h + 10}H${x + w + 26}V${y + h + 34}H${x - 26}Z`,
        fill: fade("0 #d7dde6, 1 #8697b0", { from: [0, y + h + 10], to: [0, y + h + 36] }),
        lift: 6,
        shadow: "#1e2c48",
        rim: { color: "#ffffff", toward: [0.2, -1], width: 2.6 },
      });
      return `${glow_}${sheet({ path: `M${x - 14} ${y - 14}H${x + w + 14}V${y + h + 14}H${x - 14}Z`, fill: "#c3ccd9", lift: 4, shadow: "#1e2c48" })}
        <clipPath id="${id}"><path d="${pane}"/></clipPath><g clip-path="url(#${id})">
        ${sheet({ path: pane, fill: fade(`0 ${top}, 1 ${foot}`, { from: [x + w * 0.6, y], to: [x + w * 0.3, y + h] }), shades: [dim(glows ? "#c8744e" : "#26375a", [x, y + h], [x + w * 0.5, y + h * 0.3], 0.5)] })}
        ${inside(kind, [x, y], w, h)}${drape.join("")}${sky}</g>
        <path d="M${x + w / 2 - 5} ${y}h10v${h}h-10ZM${x} ${y + 86}h${w}v9h${-w}Z" fill="#d3dae4"/>${sill}`;
    }),
  );
  const bricks = Array.from({ length: 150 }, () => {
    const [x, row] = [between(-30, W), Math.floor(next() * 76)];
    return `<rect x="${(x - (x % 66) + (row % 2) * 33).toFixed(0)}" y="${row * 31}" width="60" height="25" rx="3" fill="${mix("#5a6f94", "#7d90b0", next())}" opacity="${between(0.25, 0.6).toFixed(2)}"/>`;
  });
  const sitting: Point = [244, 60 + 4 * story + 258 + 14];
  const box = (x: number, y: number, w: number) => {
    const blooms = Array.from({ length: 15 }, (_, i) => {
      const at: Point = [x + 14 + ((w - 28) * i) / 14, y - 16 - between(0, 34)];
      return `<path d="${disc(at, between(12, 18))}" fill="${["#e07a5f", "#f6c1a8", "#5d7c6a", "#d2583f", "#6f8f74"][i % 5]}"/>`;
    });
    return `${blooms.join("")}${sheet({ path: `M${x} ${y - 10}H${x + w}L${x + w - 10} ${y + 44}H${x + 10}Z`, fill: fade("0 #a76a5b, 1 #6d4450", { from: [0, y - 10], to: [0, y + 44] }), lift: 6, shadow: "#1e2c48", rim: { color: "#ffd9c0", toward: [0.2, -1], width: 3 } })}`;
  };
  const washing = [
    [470, "#f3ead9", 62],
    [560, "#c9d7e4", 74],
    [652, "#d2583f", 58],
    [736, "#f3ead9", 70],
  ] as const;
  const rope = (x: number) => 1178 + 26 * Math.sin((Math.PI * x) / W);
  const line = `<path d="${ribbon(
    [
      [-20, 1178],
      [270, 1196],
      [540, 1204],
      [810, 1196],
      [1100, 1178],
    ],
    () => 4,
  )}" fill="#26344f"/>${washing
    .map(([x, color, w]) =>
      sheet({
        path: `M${x} ${rope(x)}L${x + w} ${rope(x + w)}L${x + w + 5} ${rope(x) + 96}Q${x + w / 2} ${rope(x) + 84} ${x - 4} ${rope(x) + 98}Z`,
        fill: fade(`0 ${color}, 1 ${mix(color, "#40557d", 0.4)}`, { from: [x + w, rope(x)], to: [x, rope(x) + 100] }),
        lift: 6,
        shadow: "#1e2c48",
      }),
    )
    .join("")}`;
  return background(`${backdrop("0 #7f93b5, 0.5 #62789e, 1 #3b4d75")}${bricks.join("")}${windows.join("")}${box(716, 60 + 3 * story + 258 + 20, 270)}${line}
    ${companion("cat", sitting, { scale: 0.66, coat: ["#7d5964", "#33283f"], glow: "#ffe2b4", wears: "bow", shadow: "#26375a" })}`);
}
