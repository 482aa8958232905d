import { companion } from "../animals";
import { contour, disc, fade, groundAt, mix, place, random, sheet, type Point } from "../paint";
import { cypress, ear, plant, tree, tuft } from "../plants";
import { background, backdrop, H, halo, haze, land, streaks, under, type Air } from "../scene";

/** Letters that fly out of their box like birds. */
export function letter() {
  const sun: Point = [600, 960];
  const air: Air = { mist: "#f7e7cf", warm: "#fff8e2", edge: "#fffdf2", lamp: sun };
  const far = contour("-60 1180, 240 1120, 480 1190, 760 1110, 1140 1180", 4, 11);
  const mid = contour("-60 1370, 200 1400, 540 1330, 840 1400, 1140 1340", 11, 9);
  const near = contour("-60 1610, 260 1570, 600 1650, 900 1600, 1140 1630", 18, 8);
  const ground = contour("-60 1940, 260 1930, 560 1950, 860 1920, 1140 1890", 29, 6);
  const { between } = random(13);
  const envelope = (at: Point, size: number, turn: number, beat: number, tone: number) => {
    const on = (path: string) => place(path, at, { scale: size / 100, turn });
    const paper = (light: number) => mix("#d8b79f", "#fffaf0", light);
    const wing = (side: number, up: number) =>
      sheet({
        path: on(
          `M${side * 12} -8C${side * 50} ${-44 - up} ${side * 90} ${-64 - up} ${side * 132} ${-46 - up}C${side * 112} ${-22 - up * 0.6} ${side * 84} ${4 - up * 0.2} ${side * 46} 12Z`,
        ),
        fill: paper(side > 0 ? 0.95 : 0.6),
        rim: { color: "#ffffff", toward: [0.4, -0.8], width: 2.4 },
        lift: 3,
        shadow: "#a9705a",
      });
    return `${wing(-1, beat)}${wing(1, beat)}${sheet({
      path: on("M-50 -34L50 -34L50 34L-50 34Z"),
      fill: fade(`0 ${paper(1)}, 1 ${paper(tone)}`, {
        from: [at[0] + size * 0.4, at[1] - size * 0.3],
        to: [at[0] - size * 0.4, at[1] + size * 0.3],
      }),
      lift: 4,
      shadow: "#a9705a",
      rim: { color: "#ffffff", toward: [0.4, -0.8], width: 2.4 },
    })}<path d="${on("M-50 -34L0 8L50 -34")}" fill="none" stroke="#c9987f" stroke-width="${size * 0.035}"/><path d="${on(disc([0, 6], 11))}" fill="#c64e39"/>`;
  };
  const flock = [
    [560, 1440, 158, -14, 26],
    [740, 1230, 132, 10, 4],
    [540, 1050, 112, -12, 34],
    [720, 890, 92, 12, 10],
    [570, 750, 74, -8, 30],
    [700, 640, 58, 12, 6],
    [600, 550, 44, -8, 26],
    [690, 480, 32, 10, 14],
  ].map(([x, y, size, turn, beat]) => envelope([x!, y!], size!, turn!, beat!, 0.45));
  const post: Point = [812, groundAt(ground, 812)];
  const on = (path: string) => place(path, post, { turn: -2 });
  const box = `${sheet({ path: on("M-17 20L-15 -170L15 -170L17 20Z"), fill: fade("0 #b88a72, 1 #6d4a48", { from: [post[0] + 18, 0], to: [post[0] - 18, 0] }), rim: { color: "#fff0d8", toward: [-0.8, -0.4], width: 3 } })}
    ${sheet({
      path: on("M-118 -168L-118 -262C-118 -324 -74 -350 -24 -350L60 -350C106 -350 128 -318 128 -266L128 -168Z"),
      fill: fade("0 #f08a6b, 0.5 #d2583f, 1 #9c3527", {
        from: [post[0] - 60, post[1] - 350],
        to: [post[0] + 90, post[1] - 160],
      }),
      shades: [
        {
          color: "#7d2a22",
          opacity: 0.6,
          from: [post[0] + 130, post[1] - 180],
          to: [post[0], post[1] - 260],
          stops: "0 0.85, 1 0",
        },
      ],
      rim: { color: "#ffe0cc", toward: [-0.5, -0.8], width: 5 },
      lift: 3,
    })}
    ${sheet({ path: on("M-118 -168L-118 -262C-118 -318 -96 -346 -64 -346C-32 -346 -10 -318 -10 -262L-10 -168Z"), fill: fade("0 #7d2f2a, 1 #4a2230", { from: [0, post[1] - 340], to: [0, post[1] - 170] }), rim: { color: "#ffc9b2", toward: [0.2, 0.8], width: 4 } })}
    ${sheet({ path: on("M-92 -200L-30 -214L-24 -178L-86 -170Z"), fill: "#fff4e2", lift: 2 })}
    ${sheet({ path: on("M70 -262L82 -262L82 -398L118 -398L118 -366L82 -366"), fill: "#fff0d6", lift: 3 })}`;
  const stand = (line: Point[], x: number): Point => [x, groundAt(line, x) + 3];
  const woods = sheet({
    path: [
      tree(stand(near, 70), 210, 3),
      tree(stand(near, 170), 150, 4),
      cypress(stand(near, 240), 190),
      cypress(stand(near, 1040), 220),
      cypress(stand(near, 1000), 150),
    ].join(""),
    fill: fade("0 #8d7465, 1 #b79a80", { from: [0, 1380], to: [0, 1620] }),
    rim: { color: "#fff6de", toward: [0.7, -0.7], width: 3.4 },
  });
  const ears = [30, 130, 480, 570, 660, 950, 1040].map((x, i) =>
    plant(
      ear([x + between(-16, 16), 2370], between(230, 380), between(-0.3, 0.3), i + 3),
      "#9a7562",
      i % 2 ? "#c99a76" : "#ad7f68",
    ),
  );
  return background(`${backdrop("0 #c9d3d2, 0.2 #e3e0d0, 0.42 #f9ecd0, 1 #f5d9b2")}${halo("0 #fffefa 1, 0.2 #fffaea 0.8, 0.5 #fff2d2 0.3, 1 #ffedc8 0", sun, 820)}
    ${streaks("220 340 290 16, 900 420 260 13, 160 700 220 12, 960 780 200 10", "#ecebe0", "#fffbf0")}${sheet({ path: disc(sun, 132), fill: fade("0 #fffefa, 1 #fff3da", { from: [0, 820], to: [0, 1090] }) })}
    ${land(far, "#cfc8a9", "#b3aa8e", 220, air)}${haze([400, 1260], 460, 28, "#fffaea", 0.6)}${land(mid, "#c3b48f", "#a08f74", 300, air)}${woods}${land(near, "#ad9474", "#86705f", 460, air)}
    ${haze([500, 1890], 560, 56, "#f7e4c6", 0.55, 36)}${sheet({ path: under(ground), fill: fade("0 #947060, 0.4 #6f5050, 1 #432f3c", { from: [0, 1900], to: [0, H] }), shades: [{ color: "#efc79c", opacity: 0.55, from: [700, 1900], to: [500, 2200], stops: "0 0.7, 1 0" }], rim: { color: "#fff3d8", toward: [0.1, -1], width: 4 } })}
    ${flock.reverse().join("")}${box}${companion("rabbit", [330, 1944], { scale: 1.3, coat: ["#fffaf2", "#cbb0a0"], glow: "#fffdf4", wears: "scarf", shadow: "#432f3c" })}
    ${ears.join("")}<path d="${[20, 150, 290, 440, 620, 790, 940, 1060].map((x, i) => tuft([x, 2360], 12, 190, 58, i + 11)).join("")}" fill="#3a2836"/>`);
}
