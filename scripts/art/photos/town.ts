/*
 * Builds five scenes, set in streets, at a station or by the water, and returns each through photo
 * as one SVG string. Local helpers draw a motif from a position and a size, and the final template
 * stacks the results from far to near. Some anchors, such as the ferry's waterline or the width of
 * the lighthouse, feed several shapes and keep them fitted. Others are repeated as plain numbers,
 * for example the lamps at the station and their light on the snow, and have to be changed
 * together.
 */
import { companion } from "../animals";
import { beam, carriage } from "../cards";
import { contour, disc, fade, mix, place, random, ribbon, sheet, type Point } from "../paint";
import { tree } from "../plants";
import { halo, haze, mirrored, shine, spark, stars, streaks, under, water } from "../scene";
import { board, books, slab, streetLamp } from "../things";
import { behind, HEIGHT, photo } from "./photo";

/** A lit ferry at night, and a bear on the pier. */
export function ferry() {
  const waterline = 470;
  const { between, next } = random(21);
  const shore = Array.from({ length: 34 }, (_, i) => {
    const [x, top, width] = [i * 33 - 10, waterline - between(26, 108), between(24, 40)];
    // Five tries per house, and a window appears when next() exceeds 0.35. The limits keep it
    // inside the wall: its right edge ends at least 4 before the house's, and its foot at least 5
    // above the water. Even the lowest house, 26 high, leaves a valid range from 452 to 460.
    const lit = Array.from({ length: 5 }, () =>
      next() > 0.35
        ? `<path d="${slab(x + between(4, width - 8), between(top + 8, waterline - 10), 4, 5)}" fill="#ffd58c"/>`
        : "",
    );
    return `<path d="${slab(x, top, width, waterline - top)}" fill="${i % 2 ? "#2f3a6c" : "#38437a"}"/>${lit.join("")}`;
  }).join("");
  // Windows share the width minus 20, with 9 taken off each for the gap. For a deck of 290 with 8
  // windows the step is 33.75 and a window 24.75 wide. Whatever the count, this leaves 14 free on
  // the left and 15 on the right.
  const deck = (x: number, y: number, width: number, count: number) =>
    `${sheet({ path: slab(x, y, width, 44), fill: fade("0 #f4e6e2, 1 #a893b4", { from: [x + width, y], to: [x, y + 44] }), rim: { color: "#ffffff", toward: [0.3, -0.9], width: 2.5 } })}${Array.from(
      { length: count },
      (_, i) =>
        `<path d="${slab(x + 14 + (i * (width - 20)) / count, y + 11, (width - 20) / count - 9, 22)}" fill="#ffd184"/>`,
    ).join("")}`;
  // Kept as a string because the template uses it twice, as the ship and as its reflection. The
  // hull reaches 4 below the waterline, so no gap shows above the water. The nine bulbs follow the
  // stay from the masthead, stepping 13 left and 13.4 down.
  const ship = `${shine([640, 400], 200, "#ffc98a", 0.4)}
    ${sheet({ path: slab(690, 272, 54, 66), fill: fade("0 #ee7d60, 1 #9a3432", { from: [744, 270], to: [690, 330] }), rim: { color: "#ffd0b8", toward: [0.4, -0.8], width: 3 } })}<path d="${slab(690, 288, 54, 12)}" fill="#fff0dc"/>
    ${deck(520, 334, 290, 8)}${deck(450, 376, 420, 12)}
    ${sheet({ path: `M392 418L926 418C920 446 900 ${waterline} 884 ${waterline + 4}L452 ${waterline + 4}C424 ${waterline} 402 446 392 418Z`, fill: fade("0 #46568c, 1 #1d2246", { from: [0, 418], to: [0, waterline] }), rim: { color: "#dfe0ff", toward: [0.2, -1], width: 3 } })}
    <path d="M404 432L920 432L917 440L408 440Z" fill="#c64e39"/>
    <path d="M560 334L560 250M560 262L450 376M560 262L690 290" stroke="#c9b8d0" stroke-width="2.500" fill="none"/>${Array.from({ length: 9 }, (_, i) => `<circle cx="${560 - i * 13}" cy="${266 + i * 13.4}" r="3.500" fill="#fff0c0"/>`).join("")}`;
  const pier = contour("-60 690, 120 684, 300 688, 380 700, 400 760, 410 860", 3, 2);
  // The shore comes before the water, the reflection after it and the ship last. Drawn earlier,
  // the reflection would vanish under the water, and the hull's foot would be cut off.
  return photo(`${behind("0 #151b42, 0.35 #2c3568, 0.58 #6a5f95, 1 #6a5f95")}${stars(150, 330, [640, 380], 7)}<path d="${spark([160, 120], 11)}${spark([900, 80], 9)}${spark([420, 190], 7)}" fill="#fff6e2"/>
    ${streaks("220 250 230 9, 860 200 220 9", "#4d4b84", "#8f7fae", 0.6)}${haze([540, waterline - 20], 620, 60, "#e0a9a4", 0.45)}${shore}
    ${water(waterline, { stops: "0 #55588f, 0.4 #2f3a70, 1 #161c42", dark: "#1a2150", light: "#8f8cc0", glitter: "#ffd79c", path: 660, to: HEIGHT })}
    ${mirrored(ship + shore, waterline + 3, 0.4)}${ship}
    ${sheet({ path: under(pier), fill: fade("0 #5d4a70, 1 #1f1a38", { from: [0, 684], to: [0, 810] }), rim: { color: "#ffd9b0", toward: [0.4, -0.9], width: 4 } })}
    ${companion("bear", [190, 704], { scale: 0.86, coat: ["#8a6470", "#2a2040"], glow: "#ffdcb4", wears: "scarf", shadow: "#17142c" })}`);
}

/** A bookshop in the evening, with a cat before it. */
export function bookshop() {
  const colors = ["#c64e39", "#e9b27c", "#5f8f88", "#7a5570", "#f0d6a0", "#43597a", "#a9625a"];
  // Books and shelf board share the height 322 + row * 96, so the books stand on the wood. At 78
  // high they leave 18 free below the next shelf.
  const shelves = [0, 1, 2]
    .map(
      (row) =>
        `${books([268, 322 + row * 96], 470, 78, colors, row + 3)}<path d="${slab(262, 322 + row * 96, 482, 9)}" fill="#8a4f3a"/>`,
    )
    .join("");
  // a gives the corners along the top, 560 wide, and b those along the foot, 600 wide, so the
  // awning flares by 20 on both sides. A stripe ends exactly where the next begins, since both use
  // a(i + 1) and b(i + 1). An odd number of stripes makes both ends red.
  const stripes = Array.from({ length: 11 }, (_, i) => {
    const [a, b] = [(part: number) => 226 + (560 * part) / 11, (part: number) => 206 + (600 * part) / 11];
    return sheet({
      path: `M${a(i)} 128L${a(i + 1)} 128L${b(i + 1)} 214C${b(i + 1)} 236 ${b(i)} 236 ${b(i)} 214Z`,
      fill: fade(i % 2 ? "0 #fff4e6, 1 #dcbcae" : "0 #e8694c, 1 #a93c2d", { from: [0, 128], to: [0, 232] }),
    });
  });
  // Nine joints fill a row before the next starts 34 lower, and odd ones are shifted by 60. Index
  // 10 is the second in the second row: it starts at 110, at height 758.
  const stones = Array.from(
    { length: 26 },
    (_, i) => `M${(i % 2) * 60 - 20 + (i % 9) * 130} ${724 + Math.floor(i / 9) * 34}h96`,
  );
  // The room, shelves and glare are clipped to the glass, while the window bar and ledge are drawn
  // over it. The pavement starts at 696 and follows the door, which reaches 700, so the door meets
  // the ground without a gap. The last slab of the crate hides the foot of the books in it.
  return photo(`${behind("0 #2f5560, 1 #1f3a4a")}<path d="M0 40H1080M0 96H1080" stroke="#18303e" stroke-width="4" opacity=".4"/>
    ${board(-20, -20, 1120, 50, "#4a7880", "#24444f", 8)}
    ${shine([500, 420], 420, "#ffc27a", 0.35)}
    ${board(226, 214, 560, 426, "#4a2f38", "#2f1d2a", 8)}
    <clipPath id="glass"><path d="${slab(250, 230, 512, 386)}"/></clipPath><g clip-path="url(#glass)">${behind("0 #ffdf9c, 1 #f0a862", 230, 620)}${shelves}${halo("0 #fff6d0 0.75, 1 #ffd58c 0", [500, 270], 330)}
    <path d="M250 616L250 520L360 230L300 230Z" fill="#fff" opacity=".12"/><path d="M480 616L640 230L690 230L530 616Z" fill="#fff" opacity=".1"/></g>
    ${board(500, 226, 12, 394, "#5a3a42", "#3a2530", 3)}${board(210, 612, 592, 34, "#7a4c48", "#4a2c38", 8)}
    ${stripes.join("")}
    ${board(838, 200, 190, 500, "#b5523f", "#7a2f34", 8)}<path d="${slab(862, 226, 142, 262)}" fill="#ffd08a"/><path d="${slab(928, 226, 10, 262)}${slab(862, 350, 142, 10)}" fill="#8f3a36"/><path d="${disc([1004, 540], 9)}" fill="#ffe0a0"/><path d="${slab(866, 530, 110, 130)}" fill="none" stroke="#7a2a2f" stroke-width="6" opacity=".6"/>
    ${sheet({ path: slab(896, 258, 74, 46), fill: "#fff4e2", lift: 4 })}<path d="${slab(908, 270, 50, 6)}${slab(908, 284, 34, 6)}" fill="#8f5a4a"/>
    ${behind("0 #4a5568, 1 #2a3044", 696, HEIGHT)}<path d="${stones.join("")}" stroke="#1f2438" stroke-width="4" opacity=".45"/><ellipse cx="500" cy="730" rx="360" ry="46" fill="#ffc98a" opacity=".5" style="filter:blur(22px)"/>
    ${streetLamp([110, 716], 560, "#ffb47a")}
    ${board(648, 646, 150, 62, "#a9705a", "#5f3a40", 5)}${books([660, 650], 126, 56, colors, 12)}<path d="${slab(648, 646, 150, 10)}" fill="#c98a6c"/>
    ${companion("cat", [430, 752], { scale: 0.66, coat: ["#6b5068", "#241a30"], glow: "#ffdca8", toward: [0.3, -0.9], wears: "bow", shadow: "#10142a" })}`);
}

/** A street in autumn, with falling leaves and a rabbit. */
export function autumn() {
  const sun: Point = [560, 300];
  const { between, next } = random(31);
  const leaf = "M0 -9C7 -6 9 2 0 11C-9 2 -7 -6 0 -9Z";
  const row = (x: number, y: number, size: number, light: string, dark: string, seed: number) => {
    // Trees left of the middle are lit from the right and the others from the left. Fade,
    // highlight, rim and single leaves all use this sign, so the light keeps coming from the sun
    // near the centre.
    const side = x < 540 ? 1 : -1;
    // Without single leaves, big trees would look like clouds.
    const foliage = Array.from({ length: size * 0.7 }, () => {
      // The square root spreads leaves evenly over the round crown; without it they would crowd in
      // the middle. The reach ends at 0.43 of the tree's size. The length above may be a fraction,
      // and Array.from cuts it down: a size of 214 gives 149 leaves.
      const [angle, reach] = [between(0, 6.28), Math.sqrt(next()) * size * 0.43];
      // The sum is positive for leaves that lie towards the sun or high in the crown, since y
      // grows downwards. The random 0.2 either way blurs the border between light and dark leaves.
      const lit = (Math.cos(angle) * side * reach) / size - (Math.sin(angle) * reach) / size + between(-0.2, 0.2);
      return `<path d="${place(leaf, [x + Math.cos(angle) * reach, y - size * 0.74 + Math.sin(angle) * reach], { turn: between(0, 360), scale: 0.5 + size / 900 })}" fill="${lit > 0.1 ? mix(light, "#fff3c4", 0.5) : mix(dark, "#8a3430", 0.45)}" opacity=".55"/>`;
    });
    return `${sheet({
      path: tree([x, y], size, seed),
      fill: fade(`0 ${light}, 0.7 ${dark}, 1 #5a3440`, { from: [x + side * 0.3 * size, y - size], to: [x, y] }),
      shades: [
        {
          color: "#ffe6a4",
          opacity: 0.6,
          around: [x + side * 0.3 * size, y - size * 0.8],
          radius: size * 0.5,
          stops: "0 0.7, 1 0",
        },
      ],
      rim: { color: "#fff0c4", toward: [side * 0.8, -0.5], width: 3.5 },
    })}${foliage.join("")}`;
  };
  // Trees come in pairs from far to near, and i >> 1 turns indices 0 to 7 into pair numbers 0 to 3
  // for the colours. The template relies on this order: it draws the first six, then the street
  // lamps, then the last two in front of them.
  const trees = [
    [430, 486, 130],
    [650, 486, 130],
    [350, 516, 210],
    [736, 518, 214],
    [226, 570, 350],
    [866, 574, 356],
    [22, 680, 600],
    [1064, 684, 610],
  ].map(([x, y, size], i) =>
    row(
      x!,
      y!,
      size!,
      ["#f9cf7a", "#f6b765", "#f2a05a", "#ee8a50"][i >> 1]!,
      ["#e0a06a", "#d9824a", "#c9683c", "#b5522f"][i >> 1]!,
      i + 3,
    ),
  );
  const fallen = Array.from({ length: 120 }, () => {
    const deep = next();
    // deep drives height, spread and size together. At 0.5 a leaf lies at 650, up to 380 from the
    // middle, with a scale of 0.9; near 1 the spread passes the picture's edges.
    const [x, y] = [540 + between(-1, 1) * (120 + 520 * deep), 500 + 300 * deep];
    return `<path d="${place(leaf, [x, y], { turn: between(0, 360), scale: 0.35 + 1.1 * deep })}" fill="${["#f2a05a", "#e0664c", "#ffd58c", "#b5522f"][Math.floor(next() * 4)]}" opacity=".9"/>`;
  });
  const flying = Array.from(
    { length: 16 },
    () =>
      `<path d="${place(leaf, [between(120, 960), between(120, 560)], { turn: between(0, 360), scale: between(1, 1.7) })}" fill="${next() > 0.5 ? "#e0664c" : "#ffc874"}"/>`,
  );
  // Ground and road both start near 484 and widen downwards, and the haze covers that seam. The
  // rabbit comes last, so no leaf crosses it.
  return photo(`${behind("0 #d9b8a4, 0.4 #f9dcae, 0.62 #fff0cc, 1 #e9b98a")}${halo("0 #fffdf0 1, 0.2 #fff3cc 0.8, 0.6 #ffe3a8 0.3, 1 #ffe3a8 0", sun, 460)}
    ${sheet({ path: disc(sun, 62), fill: "#fffdf0" })}
    ${sheet({ path: "M-60 600L460 484L620 484L1140 600L1140 860L-60 860Z", fill: fade("0 #e3ac74, 1 #a3624a", { from: [0, 484], to: [0, 810] }) })}
    ${sheet({ path: "M500 486L580 486L860 860L220 860Z", fill: fade("0 #fbe3bc, 0.4 #d9ac94, 1 #8f6470", { from: [0, 484], to: [0, 810] }) })}
    ${haze([540, 486], 330, 22, "#fff3cc", 0.8, 14)}${trees.slice(0, 6).join("")}
    ${streetLamp([316, 664], 300, "#ffe0a0", "#5a3440")}${streetLamp([424, 552], 140, "#ffe0a0", "#7a4a48")}
    ${trees.slice(6).join("")}${fallen.join("")}${flying.join("")}
    ${companion("rabbit", [556, 726], { scale: 0.86, coat: ["#fff0dc", "#c99a8c"], glow: "#fffbe6", toward: [0, -1], wears: "scarf", shadow: "#5a3440" })}`);
}

/** A train at a station in the snow, and a rabbit. */
export function station() {
  const { between } = random(17);
  // Every twelfth flake is large, which makes 18 of 210. Small ones end at 4.4 and large ones
  // start at 6, so r > 5 blurs exactly the large flakes.
  const flakes = Array.from({ length: 210 }, (_, i) => {
    const r = i % 12 ? between(1.6, 4.4) : between(6, 10);
    return `<circle cx="${between(0, 1080).toFixed(0)}" cy="${between(0, 800).toFixed(0)}" r="${r.toFixed(1)}" opacity="${between(0.4, 0.95).toFixed(2)}"${r > 5 ? ' style="filter:blur(2px)"' : ""}/>`;
  });
  // The width follows the height: a fir 100 high is 48 wide at the foot. The feet stand at 430,
  // where the template lays a band of haze over them.
  const firs = Array.from({ length: 22 }, (_, i) => {
    const [x, h] = [i * 54 - 20, between(90, 210)];
    return `M${x - h * 0.24} 430L${x} ${430 - h}L${x + h * 0.24} 430Z`;
  });
  // Shapes are placed relative to x, apart from fixed heights. The cone widens from 24 to 300 and
  // ends at 690, the height of the two light pools in the snow. Those pools repeat 250 and 830 as
  // plain numbers, so a moved lamp leaves its pool behind.
  const lamp = (x: number) =>
    `<path d="M${x - 12} 190L${x + 12} 190L${x + 150} 690L${x - 150} 690Z" fill="#ffe3a8" opacity=".2" style="filter:blur(12px)"/>${shine([x, 184], 62, "#ffd58c", 0.7)}<path d="${slab(x - 4, 120, 8, 56)}" fill="#2a2f52"/>${sheet({ path: `M${x - 34} 186C${x - 30} 160 ${x + 30} 160 ${x + 34} 186Z`, fill: "#c64e39", rim: { color: "#ffd0b8", toward: [0.2, -1], width: 3 } })}<ellipse cx="${x}" cy="187" rx="30" ry="6" fill="#fff6d8"/>`;
  const roof = `${board(-20, 86, 1120, 34, "#5a6490", "#2a3058", 8)}${sheet({ path: "M-40 88C60 52 180 62 300 58C460 50 620 66 780 56C900 52 1020 60 1120 54L1120 94L-40 94Z", fill: fade("0 #ffffff, 1 #b9c6e4", { from: [0, 50], to: [0, 94] }), lift: 4 })}`;
  const edge = contour("-60 640, 200 634, 460 642, 760 634, 1140 640", 6, 3);
  // The carriages come before the strip of snow on their roofs, which is split between 530 and 544
  // where they meet. The flakes close the picture and fall in front of everything, taking their
  // white from the group around them.
  return photo(`${behind("0 #232c5c, 0.4 #47558c, 0.62 #8f93bc, 1 #b9bcd8")}
    <path d="${firs.join("")}" fill="#3a4880" opacity=".75"/>${haze([540, 430], 620, 40, "#b9bfe0", 0.7, 20)}
    ${behind("0 #c3cbe6, 1 #8f9ac8", 436, HEIGHT)}<path d="${slab(-10, 604, 1100, 8)}" fill="#4a5488"/>
    ${carriage([268, 606], 0, 1.24)}${carriage([800, 606], 0, 1.24)}
    <path d="M-10 398C200 388 400 392 530 398L530 384C330 372 150 374 -10 384ZM544 398C740 388 900 390 1090 396L1090 384C900 372 700 374 544 384Z" fill="#f4f7ff"/>
    ${roof}${lamp(250)}${lamp(830)}
    ${sheet({
      path: under(edge),
      fill: fade("0 #ffffff, 0.3 #dfe6f6, 1 #8f9cc8", { from: [0, 636], to: [0, 810] }),
      lift: 8,
      shadow: "#1a2048",
      shades: [
        { color: "#ffe6b8", opacity: 0.7, around: [250, 690], radius: 200, stops: "0 0.8, 1 0" },
        { color: "#ffe6b8", opacity: 0.7, around: [830, 690], radius: 200, stops: "0 0.8, 1 0" },
      ],
    })}
    ${Array.from({ length: 7 }, (_, i) => `<ellipse cx="${510 + i * 74}" cy="${770 - i * 7 + (i % 2) * 18}" rx="13" ry="6" fill="#7f8cc0" opacity=".6"/>`).join("")}
    ${sheet({ path: slab(560, 640, 104, 74), fill: fade("0 #b9705a, 1 #6b3a40", { from: [660, 640], to: [560, 714] }), lift: 5, shadow: "#3a4478", rim: { color: "#ffe0c4", toward: [0.4, -0.9], width: 3 } })}<path d="M592 640C592 616 632 616 632 640" fill="none" stroke="#5a2f38" stroke-width="8"/><path d="${slab(580, 640, 9, 74)}${slab(636, 640, 9, 74)}" fill="#e9c08c"/>
    ${companion("rabbit", [420, 724], { scale: 1.06, coat: ["#fffaf2", "#a9a8cc"], glow: "#fff0cc", toward: [-0.6, -0.8], wears: "scarf", shadow: "#5a68a4" })}
    <g fill="#ffffff">${flakes.join("")}</g>`);
}

/** A lighthouse on a cliff, and a cat. */
export function lighthouse() {
  const lamp: Point = [770, 196];
  // Half the tower's width at height y: 30 at 240 and 52 at 570, with 41 halfway at 405. band uses
  // it for the whole tower and for the red stripes, so the stripes end exactly at the sloping
  // walls.
  const tower = (y: number) => 30 + ((y - 240) * 22) / 330;
  const band = (top: number, bottom: number) =>
    `M${770 - tower(top)} ${top}L${770 + tower(top)} ${top}L${770 + tower(bottom)} ${bottom}L${770 - tower(bottom)} ${bottom}Z`;
  const rim = { color: "#fff0dc", toward: [-0.8, -0.4] as Point, width: 3.5 };
  const cliff = contour("520 900, 540 700, 580 610, 650 574, 780 562, 920 572, 1140 560", 6, 7);
  const near = contour("-60 690, 120 680, 280 694, 380 730, 450 860", 8, 6);
  // The wave's line swings by up to 16 around y and its area is filled downwards, so a crest drawn
  // later covers the lower part of those before it. The template calls this from far to near, with
  // y rising from 520 to 704.
  const crest = (y: number, seed: number, light: string, dark: string) =>
    sheet({
      path: under(
        contour(
          `-60 ${y}, 140 ${y - 16}, 320 ${y + 12}, 520 ${y - 14}, 720 ${y + 10}, 900 ${y - 12}, 1140 ${y + 6}`,
          seed,
          9,
        ),
      ),
      fill: fade(`0 ${light}, 1 ${dark}`, { from: [0, y - 20], to: [0, y + 120] }),
      rim: { color: "#f4fbfa", toward: [0, -1], width: 4 },
    });
  // top sets only where the fade begins, 200 high, and not the shape, so pass a value near the
  // highest point of line. The dark shade uses fixed picture coordinates and stays in the lower
  // right for both rocks.
  const rock = (line: Point[], top: number) =>
    sheet({
      path: under(line),
      fill: fade("0 #8f9a7c, 0.3 #6b6a70, 1 #3a3a54", { from: [0, top], to: [0, top + 200] }),
      rim: { color: "#fff0cc", toward: [-0.4, -0.9], width: 4 },
      shades: [{ color: "#2a2a48", opacity: 0.6, from: [1080, 810], to: [640, 600], stops: "0 0.8, 1 0" }],
    });
  const gulls = [
    [240, 190, 1],
    [320, 150, 0.7],
    [420, 230, 0.8],
  ].map(([x, y, scale]) =>
    place(
      ribbon("-34 -8, -14 -14, 0 2, 14 -14, 34 -8", (part) => 7 * Math.sin(Math.PI * part)),
      [x!, y!],
      { scale: scale! },
    ),
  );
  // Both beams aim at points outside the picture, so their far ends never show, and the tower
  // drawn later covers their start. The red stripes use the same fade from 722 to 820 as the white
  // wall, which keeps the shading aligned. The boat is placed between the crests at 666 and 704,
  // so the nearer wave can pass in front of its hull.
  return photo(`${behind("0 #7f9fb0, 0.34 #b5c4c0, 0.58 #f3dcc0, 1 #f3dcc0")}${streaks("200 110 330 16, 860 90 300 16, 420 300 300 12, 980 330 260 12", "#a9bcc4", "#f9ead8", 0.8)}
    ${beam(lamp, [-200, 60], 150, 0.9)}${beam(lamp, [1300, 280], 110, 0.7)}<path d="${gulls.join("")}" fill="#fffaf2"/>
    ${behind("0 #8fb0b5, 1 #4f7f90", 470, HEIGHT)}${haze([400, 470], 700, 14, "#fff0dc", 0.7, 9)}${crest(520, 3, "#8fbcc0", "#5a8f9c")}${crest(584, 5, "#74a8b0", "#457c8c")}
    ${rock(cliff, 560)}
    ${sheet({ path: "M850 566L850 500L964 500L964 566Z", fill: fade("0 #fff6ea, 1 #d0b8b4", { from: [850, 500], to: [964, 560] }), rim })}${sheet({ path: "M836 504L868 456L946 456L978 504Z", fill: fade("0 #e0664c, 1 #9a3a34", { from: [860, 456], to: [960, 504] }), rim })}<path d="${slab(874, 520, 22, 24)}${slab(916, 520, 22, 24)}" fill="#ffd58c"/>
    ${sheet({ path: band(240, 570), fill: fade("0 #fffaf0, 0.5 #f0dcd0, 1 #a893a4", { from: [722, 0], to: [820, 0] }), rim })}${[
      [300, 370],
      [440, 510],
    ]
      .map(([top, bottom]) =>
        sheet({
          path: band(top!, bottom!),
          fill: fade("0 #e0664c, 0.5 #c64e39, 1 #8a3440", { from: [722, 0], to: [820, 0] }),
        }),
      )
      .join("")}
    <path d="${slab(764, 392, 12, 26)}" fill="#6b4a5c"/>${sheet({ path: "M728 228L812 228L806 244L734 244Z", fill: "#4a3a54", rim })}${shine(lamp, 100, "#ffe6a8", 0.9)}
    ${sheet({ path: slab(746, 166, 48, 62), fill: fade("0 #fffbe6, 1 #ffd48a", { from: [0, 166], to: [0, 228] }) })}<path d="${slab(760, 166, 3, 62)}${slab(778, 166, 3, 62)}" fill="#6b4a5c"/>${sheet({ path: "M738 168C748 140 762 126 770 116C778 126 792 140 802 168Z", fill: fade("0 #e2735a, 1 #8d3540", { from: [740, 130], to: [800, 168] }), rim })}
    ${crest(666, 9, "#5f97a2", "#2f6476")}
    ${sheet({ path: place("M-62 -16L62 -16L36 18L-40 18ZM-4 -16L-2 -74L40 -18Z", [520, 676], { turn: 5, scale: 0.9 }), fill: fade("0 #fff6ea, 1 #c9a9b8", { from: [480, 620], to: [560, 690] }), rim: { color: "#ffffff", toward: [0.7, -0.6], width: 2.5 } })}${crest(704, 12, "#4f8a98", "#28586c")}
    ${rock(near, 680)}${companion("cat", [190, 700], { scale: 0.8, coat: ["#f3e6dc", "#8f8496"], glow: "#ffffff", wears: "bow", shadow: "#2a2a48" })}`);
}
