/*
 * Paints four outdoor scenes as SVG strings and hands each to photo. Sky, distance, near ground
 * and figures are written roughly in that order, because later shapes cover earlier ones. Ground
 * lines are kept as lists of points: the same line is filled as land and asked through groundAt
 * for the height at which a tree or a light should stand, so a changed line moves what was placed
 * on it. Trees set on a line this way go a few units below it and are drawn before its ground,
 * which hides their feet.
 */
import { companion, songbird } from "../animals";
import { contour, curve, disc, fade, groundAt, mix, place, random, ribbon, sheet, type Point } from "../paint";
import { cypress, tree, tuft } from "../plants";
import { cumulus, halo, haze, land, streaks, under, water, type Air } from "../scene";
import { board, cup, leaves, slab } from "../things";
import { behind, HEIGHT, photo } from "./photo";

const soft = { color: "#ffffff", toward: [0.4, -0.8] as Point, width: 3 };

/** A bear and a rabbit at a picnic by the water. */
export function picnic() {
  const air: Air = { mist: "#dcecc0", warm: "#fffbd8", edge: "#fffff0", lamp: [760, 260] };
  const far = contour("-60 330, 200 296, 440 330, 720 290, 1140 330", 4, 7);
  const shore = contour("-60 470, 260 486, 600 470, 900 490, 1140 476", 11, 4);
  const cloth = "M236 604L852 604L1010 842L60 842Z";
  // A stripe joins the same fraction of the cloth's far edge, 616 wide, and its near edge, 950
  // wide, so the stripes fan out as the cloth does; the first runs from about 253 to 86. A ninth
  // of those edges is about 68 and 106, so widths of 34 and 52 fill half of it.
  const across = Array.from({ length: 9 }, (_, i) => {
    const [top, foot] = [236 + (616 * (i + 0.25)) / 9, 60 + (950 * (i + 0.25)) / 9];
    return `M${top} 604L${top + 34} 604L${foot + 52} 842L${foot} 842Z`;
  });
  // Gaps of 36, 44 and 54 and thicknesses from 16 to 31 grow towards the viewer. The bands span
  // the whole picture and rely on the cloth's clip path to trim them.
  const along = [616, 652, 696, 750].map((y, i) => `M0 ${y}L1080 ${y}L1080 ${y + 16 + i * 5}L0 ${y + 16 + i * 5}Z`);
  // The rind, the pale layer, the flesh and the seeds go through the same on helper, so they stay
  // nested at any turn or scale. The seeds alternate between 14 and 26 below the cut edge.
  const melon = (at: Point, turn: number, scale = 1) => {
    const on = (path: string) => place(path, at, { turn, scale });
    return `${sheet({ path: on("M-74 0C-66 44 -36 66 0 66C36 66 66 44 74 0Z"), fill: "#4f8a5f", lift: 4, shadow: "#5a2430" })}<path d="${on("M-66 0C-58 38 -32 57 0 57C32 57 58 38 66 0Z")}" fill="#f4f3d0"/>${sheet({ path: on("M-60 0C-52 34 -30 51 0 51C30 51 52 34 60 0Z"), fill: fade("0 #ff9478, 1 #d9503c", { from: [at[0], at[1]], to: [at[0], at[1] + 50] }) })}<path d="${[-34, -12, 12, 34].map((x, i) => on(disc([x, 14 + (i % 2) * 12], 3.4, 5.6))).join("")}" fill="#4a1f2a"/>`;
  };
  const weave = Array.from({ length: 5 }, (_, i) => `M640 ${648 + i * 17}H846`).join("");
  // The handle is stroked twice, 13 wide in a dark colour and then 5 wide in a light one, which
  // leaves a dark border of 4 on both sides. The basket's body comes last and covers the ends of
  // the handle and the lower part of the napkin.
  const basket = `<path d="M664 634C668 560 818 560 822 634" fill="none" stroke="#8a5a3c" stroke-width="13"/><path d="M664 634C668 560 818 560 822 634" fill="none" stroke="#d9a26c" stroke-width="5"/>${sheet({ path: place("M-60 0C-50 -34 50 -34 60 0L52 30L-52 30Z", [742, 632]), fill: fade("0 #ffffff, 1 #e3ccc4", { from: [742, 600], to: [742, 650] }) })}${sheet({ path: "M632 632L854 632L832 738L654 738Z", fill: fade("0 #e9b57c, 1 #9a6240", { from: [850, 630], to: [640, 740] }), lift: 7, shadow: "#5a2430", rim: soft })}<path d="${weave}" stroke="#8a5434" stroke-width="4" stroke-dasharray="15 7" opacity=".5"/>`;
  const { between, next } = random(5);
  const meadow = Array.from({ length: 46 }, () => {
    const [x, y] = [between(0, 1080), between(520, 800)];
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${between(3, 6).toFixed(1)}" fill="${["#fffbe6", "#ffe08a", "#f0866a"][Math.floor(next() * 3)]}" opacity=".9"/>`;
  });
  const stand = (line: Point[], x: number): Point => [x, groundAt(line, x) + 3];
  const woods = sheet({
    path: [
      [90, 110],
      [180, 150],
      [280, 100],
      [930, 130],
      [1010, 170],
    ]
      .map(([x, size], i) => tree(stand(far, x!), size!, i + 5))
      .join(""),
    fill: fade("0 #6fa884, 1 #9cc896", { from: [0, 180], to: [0, 330] }),
    rim: { color: "#fbffd8", toward: [0.6, -0.8], width: 3 },
  });
  // Heights are negative because the template flips this group with scale(1 -1): the first cluster
  // at -34 lands at 34, and leaves that would grow upwards hang down. Clusters shrink from 170 to
  // 107 along the branch.
  const bough = [0, 1, 2, 3, 4, 5, 6, 7]
    .map((i) =>
      leaves([90 + i * 62 - (i % 2) * 20, -34 + (i % 3) * 10 - i * 6], 9, 170 - i * 9, "#9cc878", "#3f7a55", i + 2, 64),
    )
    .join("");
  // The second call to behind paints only the strip from 392 to 520 as water, and the shore then
  // covers its lower part. On the cloth, opacity belongs to the group and not to the two paths, so
  // crossings of the stripes come out no darker than single stripes.
  return photo(`${behind("0 #7fbcd6, 0.4 #d3ebe6, 1 #e3efc4")}${cumulus([760, 210], 460, 5, "#ffffff", "#c3dde6")}${cumulus([330, 270], 300, 8, "#ffffff", "#cfe3e6")}
    ${woods}${land(far, "#a9cf9c", "#86b696", 160, air)}${behind("0 #a9d6dc, 1 #7fb9c9", 392, 520)}${haze([540, 394], 640, 8, "#ffffff", 0.7, 5)}<path d="${Array.from({ length: 16 }, (_, i) => `M${(i * 173) % 1040} ${408 + i * 5}h${60 + ((i * 37) % 80)}`).join("")}" stroke="#f4fdfb" stroke-width="3" opacity=".6"/>
    ${land(shore, "#a3cf86", "#6fa872", 400, { ...air, mist: "#7fb578" })}${meadow.join("")}
    <path d="${ribbon("-30 40, 160 24, 340 36, 560 10", (part) => 16 - 14 * part)}" fill="#6b4a40"/><g transform="scale(1 -1)">${bough}</g>
    ${sheet({ path: cloth, fill: fade("0 #fff8ec, 1 #f0d3c4", { from: [700, 604], to: [400, 820] }), lift: 6, shadow: "#2f5a40" })}<clipPath id="cloth"><path d="${cloth}"/></clipPath><g clip-path="url(#cloth)" fill="#d9563f" opacity=".62"><path d="${across.join("")}"/><path d="${along.join("")}"/></g>
    ${companion("bear", [360, 664], { scale: 0.74, coat: ["#c99468", "#6b4038"], glow: "#fff3cc", wears: "scarf", shadow: "#8a3a30" })}${companion("rabbit", [528, 664], { scale: 0.78, coat: ["#fffaf0", "#c9b4ac"], glow: "#fffff0", wears: "bow", shadow: "#8a3a30" })}
    ${basket}${melon([300, 700], -8, 0.9)}${melon([420, 726], 6, 0.9)}${cup([560, 786], { scale: 0.7, light: "#fff6e6", dark: "#c9a08c" })}`);
}

/** An empty beach. */
export function sea() {
  const sun: Point = [660, 336];
  const foam = contour("-60 640, 120 620, 320 652, 540 618, 760 660, 940 628, 1140 650", 7, 8);
  // The edge of the wet sand follows the foam 36 to 56 lower. The template fills the area under
  // foam first and the area under wet over it, so the darker fill remains visible only in the
  // strip between the two lines.
  const wet = foam.map(([x, y]): Point => [x, y + 46 + 10 * Math.sin(x / 90)]);
  // One print is a large and a small oval. Odd prints are set 24 lower to make left and right
  // feet, while the row climbs 10 per step and shrinks from 1.15 to 0.7 as it goes away.
  const steps = Array.from({ length: 10 }, (_, i) =>
    place(`${disc([0, -5], 7.5, 10)}${disc([0, 11], 5.5, 6.5)}`, [210 + i * 42, 792 - i * 10 + (i % 2) * 24], {
      turn: 74,
      scale: 1.15 - i * 0.05,
    }),
  );
  const boat = (path: string) => place(path, [300, 380], { scale: 0.62 });
  const gulls = [
    [820, 150, 0.9],
    [900, 190, 0.6],
    [760, 210, 0.5],
  ].map(([x, y, scale]) =>
    place(
      ribbon("-34 -8, -14 -14, 0 2, 14 -14, 34 -8", (part) => 7 * Math.sin(Math.PI * part)),
      [x!, y!],
      { scale: scale! },
    ),
  );
  // Ten corners, 36 degrees apart, alternate between a reach of 36 and 13, which gives five arms.
  // The minus before the cosine puts the first arm at the top, and the factor 0.8 flattens the
  // star so that it lies on the sand.
  const star = Array.from({ length: 10 }, (_, i): Point => {
    const [angle, reach] = [(i * Math.PI) / 5, i % 2 ? 13 : 36];
    return [Math.sin(angle) * reach, -Math.cos(angle) * reach * 0.8];
  });
  // The glitter's path at 660 repeats the sun's x, so move both together. The ribbons use every
  // fourth foam point for a calmer line. The thin one has a width of 6 times the absolute value of
  // sin(part * 11), which drops to zero near 0.29, 0.57 and 0.86 and so breaks it into separate
  // streaks.
  return photo(`${behind("0 #8f9cc4, 0.16 #c3aecb, 0.3 #f0b9b4, 0.42 #ffdcb8, 1 #ffdcb8")}${halo("0 #fffdf0 1, 0.16 #fff0cc 0.8, 0.5 #ffd9b0 0.35, 1 #ffd0b0 0", sun, 470, 400)}
    ${streaks("240 130 320 15, 820 90 300 13, 480 226 260 11, 960 250 260 11, 90 280 220 9", "#c9a0bc", "#ffe0cc", 0.8)}
    ${sheet({ path: disc(sun, 74), fill: fade("0 #fffef4, 1 #ffdca0", { from: [660, 260], to: [660, 400] }) })}<path d="${gulls.join("")}" fill="#6b5a80"/>
    ${water(384, { stops: "0 #f0bca8, 0.12 #c9a3b8, 0.45 #8f96bc, 1 #7fa6b8", dark: "#6f7cac", light: "#ffd9c4", glitter: "#fff3d4", path: 660, to: HEIGHT })}
    ${sheet({ path: boat("M-70 -4L70 -4L46 26L-50 26Z"), fill: "#5a4468" })}${sheet({ path: boat("M-4 -12L-4 -150C-50 -110 -66 -60 -66 -12Z"), fill: fade("0 #f08464, 1 #c64e39", { from: [300, 290], to: [260, 380] }) })}${sheet({ path: boat("M6 -12L6 -128C40 -90 54 -50 56 -12Z"), fill: "#fff0dc" })}
    ${sheet({ path: under(foam), fill: fade("0 #e9c4b0, 0.4 #d9a890, 1 #c9907c", { from: [0, 620], to: [0, 810] }) })}${haze([660, 690], 190, 30, "#fff0d4", 0.8, 18)}
    ${sheet({ path: under(wet), fill: fade("0 #f9dcb8, 1 #dfae8c", { from: [0, 660], to: [0, 810] }), shades: [{ color: "#b57a6c", opacity: 0.5, from: [0, 810], to: [300, 650], stops: "0 0.7, 1 0" }] })}
    <path d="${ribbon(
      foam.filter((_, i) => i % 4 === 0),
      () => 15,
    )}" fill="#fffaf2"/><path d="${ribbon(
      foam.filter((_, i) => i % 4 === 0).map(([x, y]): Point => [x, y - 28 + 6 * Math.sin(x / 70)]),
      (part) => 6 * Math.abs(Math.sin(part * 11)),
    )}" fill="#fffaf2" opacity=".7"/>
    <path d="${steps.join("")}" fill="#a86c5c" opacity=".5"/>
    ${sheet({ path: place(`M${star.map((point) => point.map((v) => v.toFixed(1)).join(" ")).join("L")}Z`, [850, 756], { turn: 14 }), fill: fade("0 #f08464, 1 #c64e39", { from: [870, 730], to: [830, 780] }), lift: 4, shadow: "#7a4038", rim: { ...soft, color: "#ffd9c4" } })}
    ${sheet({ path: place("M0 0C-34 -10 -36 -44 0 -52C36 -44 34 -10 0 0Z", [950, 790], { turn: -16 }), fill: fade("0 #fffaf2, 1 #e0b8ac", { from: [960, 740], to: [940, 790] }), lift: 3, shadow: "#7a4038" })}<path d="${[-24, -8, 8, 24].map((turn) => place("M-1 -4L0 -44L1 -4Z", [950, 790], { turn: turn - 16 })).join("")}" fill="#b5806f"/>`);
}

/** A bear on a bench, above the hills and a town. */
export function hills() {
  const sun: Point = [730, 350];
  const air: Air = { mist: "#f7a888", warm: "#ffd9a0", edge: "#ffe9c4", lamp: sun, reach: 700 };
  // The const assertion makes this a tuple of three, so lines[2] is known to exist. The lines run
  // from far to near, and the town's lights take their height from the last one, standing 2 to 34
  // above it.
  const lines = [
    contour("-60 430, 160 380, 330 420, 520 370, 720 420, 900 366, 1140 410", 5, 9),
    contour("-60 490, 200 470, 440 510, 700 466, 900 500, 1140 470", 9, 8),
    contour("-60 560, 240 580, 520 556, 800 590, 1140 556", 14, 6),
  ] as const;
  const { between, next } = random(8);
  const town = Array.from({ length: 60 }, () => {
    const x = between(330, 900);
    const y = groundAt(lines[2], x) - between(2, 34);
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${between(1.6, 3.4).toFixed(1)}" fill="${next() > 0.3 ? "#ffe6a8" : "#fff8e0"}" opacity=".95"/>`;
  });
  const top = contour("-60 660, 200 640, 430 650, 700 690, 900 740, 1140 800", 24, 4);
  const slat = (y: number, h = 17) => board(206, y, 268, h, "#a9624a", "#5a2f3c", 3);
  // The roots lie at 820 or lower, below the picture's foot at 810, so only the blades show. On
  // the left, where the ground is higher than 700, the maximum takes over and gives 700 + 120;
  // further right the tufts sink with the slope.
  const grass = Array.from({ length: 12 }, (_, i) =>
    tuft([i * 96 + 8, Math.max(groundAt(top, i * 96 + 8), 700) + 120], 9, 120, 46, i + 3),
  ).join("");
  // The bear is drawn before the posts and slats, so the bench's back passes in front of it. The
  // cypresses and the tree are joined into one path and share one fade and one rim.
  return photo(`${behind("0 #6a4a8a, 0.16 #b5608a, 0.3 #ee7f68, 0.42 #ffae68, 0.5 #ffd58c, 1 #ffd58c")}${halo("0 #fffbe0 1, 0.18 #ffe9a8 0.75, 0.5 #ffc07a 0.3, 1 #ffb070 0", sun, 520)}
    ${streaks("220 110 340 17, 830 70 300 15, 560 190 300 15, 140 250 240 11, 980 230 240 12, 420 300 200 8", "#a5527e", "#ffc48c", 0.8)}
    ${sheet({ path: disc(sun, 66), fill: fade("0 #fffdf0, 1 #ffe39c", { from: [730, 290], to: [730, 410] }) })}
    ${land(lines[0], "#b5648a", "#8a4a80", 130, air)}${haze([500, 500], 560, 18, "#ffd0a0", 0.5)}${land(lines[1], "#93507c", "#6b3a70", 140, { ...air, mist: "#d97f80" })}${land(lines[2], "#6b3f70", "#4a2c5c", 200, { ...air, mist: "#8a4f78" })}${town.join("")}
    ${sheet({
      path:
        [
          [940, 150],
          [1010, 190],
        ]
          .map(([x, h]) => cypress([x!, groundAt(top, x!) + 4], h!))
          .join("") + tree([70, 668], 330, 4),
      fill: fade("0 #6b3f68, 1 #2a1838", { from: [0, 340], to: [0, 700] }),
      rim: { color: "#ffc48c", toward: [0.8, -0.4], width: 4 },
    })}
    ${sheet({ path: under(top), fill: fade("0 #5a3460, 1 #1f1430", { from: [0, 640], to: [0, 810] }), rim: { color: "#ffc990", toward: [0.4, -0.9], width: 4 } })}
    ${companion("bear", [340, 640], { scale: 0.62, coat: ["#9a6470", "#2f1c38"], glow: "#ffd9a0", wears: "scarf" })}
    <path d="${slab(228, 560, 12, 120)}${slab(440, 560, 12, 120)}" fill="#3a2030"/>${slat(560)}${slat(584)}${slat(622, 20)}
    <path d="${grass}" fill="#1a1028"/>`);
}

/** Kale in a vegetable bed, with the first frost on it. */
export function frost() {
  const sun: Point = [300, 190];
  const air: Air = { mist: "#e3e6ea", warm: "#fff6e4", edge: "#ffffff", lamp: sun, reach: 900 };
  const far = contour("-60 330, 200 300, 460 336, 760 296, 1140 330", 6, 8);
  const beds = contour("-60 452, 300 446, 700 454, 1140 448", 3, 3);
  // Crinkled all round.
  const curl = Array.from({ length: 40 }, (_, i): Point => {
    // Odd points reach 9 percent beyond the oval and even ones stay 7 percent inside it, which
    // makes the crinkles. Keep the number of points even, or two equal ones would meet where the
    // outline closes. The leaf stands above the origin, from about -13 up to -99, so that place
    // turns it around its foot.
    const angle = (i / 40) * 2 * Math.PI;
    const reach = 1 + (i % 2 ? 0.09 : -0.07);
    return [Math.sin(angle) * 29 * reach, -56 - Math.cos(angle) * 46 * reach];
  });
  const leaf = curve(curl, true);
  const kale = (x: number, y: number, size: number) => {
    const scale = size / 110;
    // Leaves go from the flat outer ones at -80 and 82 to the upright one at 2, so inner leaves
    // cover outer ones. They shrink from 1.05 to 0.75 of the scale and change colour by i / 6,
    // which reaches 1 at the seventh leaf; another leaf needs another divisor.
    const drawn = [-80, 82, -50, 54, -20, 24, 2].map((turn, i) => {
      const at: Point = [x, y - size * 0.1];
      const on = (path: string) => place(path, at, { turn, scale: scale * (1.05 - i * 0.05) });
      return `${sheet({ path: on(leaf), fill: fade(`0 ${mix("#5f968c", "#e6f6ee", i / 6)}, 1 ${mix("#35686a", "#6fa49a", i / 6)}`, { from: [x, y - size], to: [x, y] }), rim: { color: "#ffffff", toward: [-0.4, -0.9], width: 3 }, lift: 5, shadow: "#1f4048" })}<path d="${on("M-3 0L0 -88L3 0Z")}" fill="#e6f4ee" opacity=".8"/>`;
    });
    return `<ellipse cx="${x}" cy="${y + size * 0.04}" rx="${size * 0.8}" ry="${size * 0.14}" fill="#4a5a6c" opacity=".4" style="filter:blur(5px)"/>${drawn.join("")}`;
  };
  // Rows hold height, size and count, from the far row to the near one, so nearer plants overlap
  // those behind. The middle row is shifted by a quarter step: its first plant stands at 0.75 *
  // 1180 / 7 - 60, about 66. The term (i * 7) % 3 lowers plants by 0, 4 or 8.
  const rows = [
    [500, 58, 9],
    [580, 92, 7],
    [706, 146, 6],
  ].flatMap(([y, size, count], row) =>
    Array.from({ length: count! }, (_, i) =>
      kale(((i + 0.5 + (row % 2) * 0.25) * 1180) / count! - 60, y! + ((i * 7) % 3) * 4, size!),
    ),
  );
  const soil = [506, 588, 716].map(
    (y, i) =>
      `<ellipse cx="540" cy="${y}" rx="720" ry="${16 + i * 9}" fill="#6b5f74" opacity=".55" style="filter:blur(6px)"/>`,
  );
  const fence = Array.from(
    { length: 13 },
    (_, i) => `M${i * 90 - 10} 452L${i * 90 - 10} 384L${i * 90} 372L${i * 90 + 10} 384L${i * 90 + 10} 452Z`,
  ).join("");
  // The beds come after the fence and cover the ground from about 450 down, where the pickets end.
  // Soil is drawn before the plants, as its dark ovals lie 6 to 10 below the rows and would
  // otherwise veil the leaves.
  return photo(`${behind("0 #a9bed0, 0.3 #d3d9de, 0.5 #f6e6d8, 1 #e6e4e6")}${halo("0 #ffffff 1, 0.2 #fff8e8 0.8, 0.6 #ffeed8 0.25, 1 #ffeed8 0", sun, 420)}${sheet({ path: disc(sun, 54), fill: "#fffdf6" })}
    ${sheet({
      path: [
        [80, 130],
        [160, 170],
        [980, 190],
        [900, 120],
      ]
        .map(([x, size], i) => tree([x!, groundAt(far, x!) + 4], size!, i + 4))
        .join(""),
      fill: fade("0 #a9b9c6, 1 #cdd6dc", { from: [0, 150], to: [0, 320] }),
      rim: { color: "#ffffff", toward: [-0.5, -0.8], width: 4 },
    })}
    ${land(far, "#c3cfd3", "#9fb0bc", 150, air)}${haze([540, 430], 640, 30, "#ffffff", 0.8, 16)}
    ${sheet({ path: "M590 448L590 270L760 270L760 448Z", fill: fade("0 #a9857c, 1 #6f5f74", { from: [590, 270], to: [760, 448] }), rim: { color: "#fff0e0", toward: [-0.8, -0.3], width: 3 } })}${sheet({ path: "M566 280L675 196L784 280Z", fill: fade("0 #ffffff, 1 #c9d6e6", { from: [675, 196], to: [675, 280] }), lift: 5 })}${board(640, 326, 70, 122, "#d9654c", "#9a3a34", 3)}<path d="${disc([696, 392], 4)}" fill="#ffe6b8"/>
    ${sheet({ path: `${fence}${slab(-20, 398, 1120, 10)}${slab(-20, 428, 1120, 10)}`, fill: fade("0 #ffffff, 0.4 #c9c4cc, 1 #9a97ac", { from: [0, 372], to: [0, 452] }) })}
    ${songbird([846, 390], 0.62, ["#8f7a74", "#5a4c58"], "#e0664c")}
    ${sheet({ path: under(beds), fill: fade("0 #d6dade, 0.3 #b3b4c0, 1 #8a88a0", { from: [0, 446], to: [0, 810] }) })}${soil.join("")}${rows.join("")}`);
}
