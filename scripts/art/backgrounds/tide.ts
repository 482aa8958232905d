import { companion } from "../animals";
import { contour, curve, disc, fade, mix, place, random, ribbon, sheet, type Point } from "../paint";
import { background, backdrop, halo, haze, streaks, W } from "../scene";

/** Waves cut from paper, one sheet after another, up to the sand. */
export function tide() {
  const sun: Point = [640, 900];
  const { between, next } = random(16);
  const waves = Array.from({ length: 8 }, (_, i) => {
    const part = i / 7;
    const y = 1130 + 560 * part ** 1.25;
    const swing = 14 + 50 * part;
    const line = contour(
      Array.from({ length: 9 }, (_, k): Point => [
        -60 + k * 150,
        y + swing * Math.sin(k * 1.25 + i * 1.9) + part * (k - 4) * -10,
      ]),
      i + 3,
      5,
    );
    const color = mix("#bfe0dd", "#2f7f94", 0.12 + 0.8 * part);
    const path = `M${line.map((point) => point.map((v) => v.toFixed(1)).join(" ")).join("L")}`;
    return `${sheet({
      path: `${path}L1140 ${y + 620}L-60 ${y + 620}Z`,
      fill: fade(`0 ${mix(color, "#ffffff", 0.24)}, 0.4 ${color}, 1 ${mix(color, "#1d5f7a", 0.4)}`, {
        from: [0, y - 30],
        to: [0, y + 240],
      }),
      shades: [
        { color: "#fff3dc", opacity: 0.6, around: [640, y], radius: 330, stops: "0 0.7, 1 0" },
        { color: mix(color, "#0f4660", 0.6), opacity: 0.45, from: [0, y + 200], to: [0, y + 40], stops: "0 0.7, 1 0" },
      ],
      lift: 8,
      shadow: "#1a566c",
      rim: { color: "#ffffff", toward: [0.1, -1], width: 3 + 3 * part },
    })}`;
  });
  const edge = (y: number, seed: number) =>
    contour(`-60 ${y - 60}, 180 ${y}, 420 ${y + 34}, 660 ${y - 10}, 880 ${y + 50}, 1140 ${y + 10}`, seed, 8);
  const beach = (line: Point[], color: string, deep: string, lift: number, edgeWidth: number) => {
    const path = `M${line.map((point) => point.map((v) => v.toFixed(1)).join(" ")).join("L")}L1140 2420L-60 2420Z`;
    return sheet({
      path,
      fill: fade(`0 ${color}, 1 ${deep}`, { from: [0, line[0]![1]], to: [0, 2340] }),
      shades: [{ color: "#b98a72", opacity: 0.5, from: [0, 2400], to: [500, 1960], stops: "0 0.8, 0.6 0.2, 1 0" }],
      lift,
      shadow: "#2b6f80",
      rim: { color: "#ffffff", toward: [0.1, -1], width: edgeWidth },
    });
  };
  const shell = (at: Point, size: number, turn: number) => {
    const on = (path: string) => place(path, at, { scale: size / 60, turn });
    const ribs = [-34, -17, 0, 17, 34].map((x) =>
      ribbon(
        [
          [0, 26],
          [x * 0.7, -4],
          [x, -32 + Math.abs(x) * 0.3],
        ],
        () => 3,
      ),
    );
    return `${sheet({ path: on("M0 30C-26 22 -52 -6 -46 -22C-38 -42 -16 -40 0 -42C16 -40 38 -42 46 -22C52 -6 26 22 0 30Z"), fill: fade("0 #ffe3d2, 1 #e59a84", { from: [at[0] + 20, at[1] - 30], to: [at[0] - 20, at[1] + 30] }), lift: 4, shadow: "#8a5a4a", rim: { color: "#ffffff", toward: [0.4, -0.8], width: 3 } })}<path d="${on(ribs.join(""))}" fill="#c4705c" opacity=".5"/>`;
  };
  const star = (at: Point, size: number, turn: number) => {
    const points = Array.from({ length: 30 }, (_, i): Point => {
      const angle = (i / 30) * 2 * Math.PI;
      const r = size * (0.42 + 0.62 * Math.abs(Math.cos(2.5 * angle)) ** 2.2);
      return [Math.cos(angle) * r, Math.sin(angle) * r * 0.9];
    });
    return sheet({
      path: place(curve(points, true), at, { turn }),
      fill: fade("0 #f58e6e, 1 #b8412f", { from: [at[0] + 30, at[1] - 40], to: [at[0] - 30, at[1] + 40] }),
      lift: 4,
      shadow: "#8a5a4a",
      rim: { color: "#ffd9c6", toward: [0.4, -0.8], width: 4 },
    });
  };
  const prints = Array.from({ length: 9 }, (_, i) => {
    const part = i / 8;
    const [x, y] = [420 + 420 * part + (i % 2 ? 22 : -10), 1996 + 330 * part ** 1.3];
    return `<ellipse cx="${x}" cy="${y}" rx="${13 + 15 * part}" ry="${7 + 9 * part}" transform="rotate(36 ${x} ${y})" fill="#b98a72" opacity=".45"/>`;
  });
  const pebbles = Array.from({ length: 60 }, () => {
    const [x, y] = [between(0, W), between(2010, 2330)];
    return `<ellipse cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" rx="${between(2, 7).toFixed(1)}" ry="${between(2, 4).toFixed(1)}" fill="${next() > 0.5 ? "#a97a66" : "#fff6e6"}" opacity=".5"/>`;
  });
  return background(`${backdrop("0 #b9d6dc, 0.24 #d9e9e2, 0.44 #fbf1d9, 0.5 #ffe9c4, 1 #ffe9c4")}${halo("0 #fffef6 1, 0.2 #fff9e4 0.8, 0.5 #fff0cf 0.3, 1 #ffecc8 0", sun, 800)}
    ${streaks("230 360 300 17, 560 410 230 12, 880 560 270 15, 190 720 230 12", "#dbe9e6", "#fffcf2")}${sheet({ path: disc(sun, 132), fill: fade("0 #fffefa, 1 #fff0d0", { from: [0, 770], to: [0, 1030] }) })}${haze([W / 2, 1120], 700, 20, "#fffaea", 0.7, 16)}
    ${waves.join("")}${beach(edge(1846, 5), "#dff0ea", "#b9dcd8", 9, 6)}${beach(edge(1892, 8), "#e9cdb0", "#dcb694", 5, 0)}${beach(edge(1926, 11), "#f9e6c8", "#e3bd98", 3, 3)}
    ${pebbles.join("")}${prints.join("")}${shell([150, 2130], 62, -18)}${shell([640, 2200], 44, 24)}${star([860, 2080], 62, 12)}
    ${companion("rabbit", [290, 2000], { scale: 1.3, coat: ["#fffaf2", "#c9b3b0"], glow: "#fffdf4", wears: "bow", shadow: "#9a6f5e" })}`);
}
