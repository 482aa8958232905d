import { companion } from "../animals";
import { contour, disc, fade, mix, place, ribbon, sheet, type Point } from "../paint";
import { background, backdrop, cumulus, H, halo, haze, land, spark, streaks, under, type Air } from "../scene";

/** A balloon made of strips. Its basket hangs at `at`. */
function balloon(at: Point, scale: number): string {
  const on = (path: string) => place(path, at, { scale });
  const strips = 8;
  const edge = (part: number, y: number) => Math.cos(Math.PI * part) * -y;
  const shape = Array.from({ length: strips }, (_, i) => {
    const [a, b] = [i / strips, (i + 1) / strips];
    const side = (part: number) => [edge(part, 8), edge(part, 168), edge(part, 178), edge(part, 26)] as const;
    const [l, r] = [side(a), side(b)];
    const light = 0.25 + 0.7 * Math.sin(Math.PI * Math.min(1, 0.32 + 0.68 * ((i + 0.5) / strips)));
    const color = i % 2 ? mix("#d9a58e", "#fff4e2", light) : mix("#9c3a35", "#f08a6b", light);
    return sheet({
      path: on(
        `M${l[0]} -430C${l[1]} -426 ${l[2]} -230 ${l[3]} -92L${r[3]} -92C${r[2]} -230 ${r[1]} -426 ${r[0]} -430Z`,
      ),
      fill: fade(`0 ${mix(color, "#fff0d8", 0.2)}, 1 ${mix(color, "#7a3a50", 0.4)}`, {
        from: [0, at[1] - 430 * scale],
        to: [0, at[1] - 90 * scale],
      }),
      rim: { color: "#fff0dc", toward: [0.7, -0.6], width: 2.4, opacity: 0.7 },
    });
  });
  return `${shape.join("")}<path d="${on("M-25 -94L-24 -42L-21 -42L-20 -94ZM25 -94L24 -42L21 -42L20 -94Z")}" fill="#5b3a4a"/>${sheet(
    {
      path: on("M-30 -44L30 -44L24 0L-24 0Z"),
      fill: fade("0 #c4926f, 1 #7a5148", { from: [0, at[1] - 44 * scale], to: [0, at[1]] }),
      rim: { color: "#fff0dc", toward: [0.7, -0.6], width: 3 },
    },
  )}`;
}

/** A balloon above the clouds at dawn. */
export function firstLight() {
  const sun: Point = [700, 1190];
  const air: Air = { mist: "#c3a3c6", warm: "#ffeacb", edge: "#fff6e6", lamp: sun };
  const peaks = contour(
    "-60 1330, 90 1240, 190 1160, 300 1260, 420 1330, 560 1290, 700 1350, 860 1250, 960 1180, 1040 1260, 1140 1300",
    5,
    12,
  );
  const rock = contour("-60 1900, 100 1930, 300 1942, 470 1980, 590 2080, 700 2230, 800 2420", 6, 8);
  const flag: Point = [486, 1986];
  const sea = [
    [160, 1480, 720, "#fff3ea", "#d9b3c6"],
    [820, 1500, 820, "#fff6ea", "#e0b7c2"],
    [420, 1640, 900, "#fffaf2", "#d3afca"],
    [1010, 1720, 780, "#fff3ea", "#c6a4c6"],
    [60, 1800, 760, "#fff6f0", "#bd9cc4"],
    [640, 1880, 980, "#fffaf4", "#b494c0"],
    [980, 2060, 860, "#fbeef0", "#a487b8"],
    [700, 2260, 900, "#f3e2ec", "#8f76aa"],
  ] as const;
  return background(`${backdrop("0 #7f7fb4, 0.16 #a595c2, 0.32 #d6abc0, 0.46 #f6c6b2, 0.54 #ffe0b4, 0.68 #e6c6d2, 1 #a78cbc")}${halo("0 #fffdee 1, 0.18 #fff2d0 0.8, 0.5 #ffdfb4 0.32, 1 #ffd8b0 0", sun, 820)}
    <path d="${spark([160, 190], 13)}${spark([420, 120], 9)}${spark([940, 260], 11)}" fill="#fff6e2"/>${streaks("250 420 300 15, 890 560 240 13, 180 760 220 11, 930 860 210 10", "#d9b0c4", "#ffe6d2", 0.8)}
    ${sheet({ path: disc(sun, 120), fill: fade("0 #fffef6, 1 #ffeec6", { from: [0, 1070], to: [0, 1300] }) })}${land(peaks, "#b08cae", "#8a6c9c", 230, air)}
    ${sea
      .slice(0, 3)
      .map(([x, y, w, light, shade], i) => cumulus([x, y], w, i + 3, light, shade))
      .join("")}
    ${balloon([400, 1140], 1.06)}${balloon([880, 880], 0.42)}${haze([540, 1640], 700, 40, "#fff3ea", 0.5)}
    ${sea
      .slice(3)
      .map(([x, y, w, light, shade], i) => cumulus([x, y], w, i + 9, light, shade))
      .join("")}
    ${sheet({ path: under(rock), fill: fade("0 #8a6688, 0.4 #5f4770, 1 #33294f", { from: [0, 1900], to: [0, H] }), shades: [{ color: "#f7c9b0", opacity: 0.6, from: [620, 1980], to: [330, 2220], stops: "0 0.7, 1 0" }], rim: { color: "#ffeedc", toward: [0.5, -0.85], width: 5 } })}
    <path d="${ribbon([flag, [492, 1830]], () => 7)}" fill="#4a3558"/>
    ${sheet({ path: place("M0 0C24 -14 44 12 80 -6L72 26L82 52C50 66 26 40 2 56Z", [492, 1836]), fill: fade("0 #f08b6d, 1 #b8412f", { from: [570, 1830], to: [490, 1890] }), rim: { color: "#ffd9c6", toward: [0.4, -0.8], width: 3 } })}
    ${companion("bear", [270, 1950], { scale: 1.02, coat: ["#c79a8a", "#5b4266"], glow: "#ffeeda", wears: "scarf", shadow: "#2f2448" })}`);
}
