/*
 * Draws four indoor scenes as SVG text, each returned by a function without arguments that ends in
 * one call to photo. A scene first prepares its repeated pieces as strings or small helpers, then
 * pastes them into one long template. SVG paints in document order, so the order inside that
 * template decides what covers what, from the background to the things in front. Shapes often run
 * past the canvas of 1080 by 810 so that their ends stay out of sight. The functions share no
 * state and can be called in any order.
 */
import { companion } from "../animals";
import { contour, disc, fade, place, random, ribbon, sheet, type Point } from "../paint";
import { halo, haze, land, lantern, shine, stars, type Air } from "../scene";
import { board, cup, farLights, leaves, pot, slab, steam } from "../things";
import { behind, photo } from "./photo";

/** Rain on the pane, tea on the sill. */
export function rain() {
  const { between, next } = random(4);
  // Every seventh drop is large, with r between 10 and 16, which makes 28 of the 190. The others
  // stay at 8 or below, so the r > 8 test picks out exactly the large ones for a trail. Keep the
  // two ranges on either side of 8.
  const drops = Array.from({ length: 190 }, (_, i) => {
    const [x, y, r] = [between(40, 1040), between(20, 640), i % 7 ? between(2.5, 8) : between(10, 16)];
    const trail =
      r > 8
        ? `<path d="${ribbon(
            [
              [x + between(-6, 6), y - between(90, 240)],
              [x + between(-4, 4), y - 50],
              [x, y],
            ],
            (part) => r * 0.9 * part,
          )}" fill="#e9f1f6" opacity=".2"/>`
        : "";
    // The bright spot sits 0.36 r below the centre yet stays inside the dark oval: with r = 10 the
    // dark one reaches 12 down and the light one 3.6 + 6.6 = 10.2.
    return `${trail}<path d="${disc([x, y], r * 0.8, r * 1.2)}" fill="#2f4560" opacity=".5"/><path d="${disc([x, y + r * 0.36], r * 0.56, r * 0.66)}" fill="${next() > 0.25 ? "#e8f0f6" : "#ffd9a4"}" opacity=".75"/>`;
  });
  // Rows hold left edge, top and width. With a fixed height of 500, the highest house, top 230,
  // still ends at 730, below the sill's upper edge at 684, so no house shows its foot.
  const houses = [
    [60, 300, 190],
    [240, 240, 150],
    [400, 330, 170],
    [590, 270, 160],
    [760, 350, 190],
    [930, 230, 180],
  ]
    .map(([x, top, width]) => `<path d="${slab(x! - 30, top!, width!, 500)}" fill="#43597a" opacity=".8"/>`)
    .join("");
  // The blur is on the group of houses alone, so the drops after it stay sharp. The frame boards
  // follow the drops and cover the ones near the edges, which puts the rain behind the bars.
  return photo(`${behind("0 #5d7492, 0.45 #8796ac, 0.75 #b8a9ad, 1 #8d8398")}
    <g style="filter:blur(9px)">${houses}</g>${farLights(34, [40, 300, 1040, 640], ["#ffcf87", "#ff9d74", "#ffe6b8", "#8fc3cf"], 34, 8)}
    ${drops.join("")}
    ${board(528, -20, 26, 720, "#fff7ee", "#c9aeb2", 7)}${board(-20, 150, 1120, 20, "#fff7ee", "#c9aeb2", 6)}
    ${board(-20, -20, 56, 900, "#f4e4de", "#b3969e", 8)}${board(1044, -20, 56, 900, "#f4e4de", "#b3969e", 8)}
    ${board(-20, 684, 1120, 160, "#f7e8df", "#b9949a", 12)}
    ${board(640, 726, 250, 20, "#7f9fb0", "#4f6a86", 4)}${board(656, 708, 222, 18, "#fff1d8", "#d8b9a0", 3)}${board(648, 690, 240, 18, "#e9b27c", "#a86a50", 3)}
    ${companion("rabbit", [270, 744], { scale: 1.25, coat: ["#fff3e6", "#b9a4b2"], glow: "#fff6ea", wears: "scarf", shadow: "#5a3f50" })}
    ${steam([770, 600], 190, 18, 0.75)}${cup([766, 690], { scale: 1.12 })}`);
}

/** A cat on a sunny window sill. */
export function cat() {
  const sun: Point = [820, 170];
  const air: Air = { mist: "#e6efc9", warm: "#fffbd8", edge: "#fffff0", lamp: [800, 300] };
  const far = contour("-60 420, 200 380, 440 430, 720 370, 1140 420", 4, 8);
  const near = contour("-60 520, 260 500, 600 540, 900 490, 1140 520", 11, 7);
  // side is -1 for the left curtain and 1 for the right. x measures outwards from the middle at
  // 540, so x(330) gives 210 or 870 and one set of numbers serves both. The rim points to -side,
  // towards the middle in either case.
  const curtain = (side: number) => {
    const x = (value: number) => 540 + side * value;
    return `${sheet({
      path: `M${x(600)} -20L${x(330)} -20C${x(350)} 240 ${x(390)} 460 ${x(420)} 720L${x(600)} 720Z`,
      fill: fade("0 #fffaf0, 1 #e9cfc4", { from: [x(330), 0], to: [x(600), 500] }),
      lift: 8,
      shadow: "#7a5a50",
      rim: { color: "#ffffff", toward: [-side, 0], width: 4 },
      opacity: 0.94,
    })}<path d="${[0.25, 0.5, 0.75]
      .map((part) =>
        ribbon(
          [
            [x(340 + part * 240), -20],
            [x(380 + part * 200), 360],
            [x(425 + part * 160), 720],
          ],
          () => 9,
        ),
      )
      .join("")}" fill="#c99f94" opacity=".28"/>`;
  };
  // The sill board has to follow the curtains, because it hides their hems, which hang to 720
  // while the sill starts at 664. The patch of light comes after the sill and before the pot and
  // the cat, so it lies on the wood beneath them.
  return photo(`${behind("0 #a9d3dc, 0.4 #e9f0d8, 0.7 #f8edc4, 1 #dfe6b4")}${halo("0 #ffffff 1, 0.2 #fffbe0 0.8, 0.6 #fff6d0 0.3, 1 #fff6d0 0", sun, 560, 700)}
    ${land(far, "#b5d3a4", "#86b08a", 200, air)}${haze([540, 480], 500, 22, "#fffff0", 0.6)}${land(near, "#9cc48e", "#6b9f78", 260, air)}
    ${board(526, -20, 28, 720, "#ffffff", "#d9c4b8", 6)}${board(-20, 270, 1120, 22, "#ffffff", "#d9c4b8", 6)}
    ${curtain(-1)}${curtain(1)}${board(-20, 664, 1120, 180, "#fff6ea", "#cfa898", 12)}
    <path d="M560 664L1010 664L760 810L180 810Z" fill="#fff8d8" opacity=".55" style="filter:blur(9px)"/>
    ${pot([806, 716], 116, leaves([806, 616], 11, 190, "#a3cf92", "#3f7a5c", 5, 62), { light: "#fff4e4", dark: "#c9a798" })}
    ${companion("cat", [420, 722], { scale: 1.36, coat: ["#f8bd84", "#b5643f"], glow: "#fff6dc", wears: "bow", shadow: "#7a4a3a" })}`);
}

/** A bowl of noodles on a counter, under lanterns. */
export function noodles() {
  const bowl: Point = [560, 486];
  const { between } = random(14);
  const [rx, ry] = [292, 92];
  // reach stops at 0.62, so the middles of the strands stay between about 349 and 711 across, but
  // a strand can extend up to 130 further either way. That passes the soup, which spans 288 to
  // 832, and the clip path in the template cuts off the excess.
  const strands = Array.from({ length: 46 }, (_, i) => {
    const angle = between(0, 6.28);
    const reach = between(0.05, 0.62);
    const [x, y] = [bowl[0] - 30 + Math.cos(angle) * rx * reach, bowl[1] + 8 + Math.sin(angle) * ry * reach];
    const long = between(60, 130);
    const bow = between(-22, 22);
    // The power of 0.4 keeps a strand thick almost to its tips: at part 0.1 the width is about
    // 6.3, where a plain sine would give 3.1. A negative sine would turn into NaN here, so part
    // must stay between 0 and 1.
    return `<path d="${ribbon(
      [
        [x - long, y + bow * 0.3],
        [x - long * 0.3, y - bow * 0.7],
        [x + long * 0.4, y + bow * 0.6],
        [x + long, y - bow * 0.2],
      ],
      (part) => 10 * Math.sin(Math.PI * part) ** 0.4,
    )}" fill="${["#ffe9b0", "#f6cf82", "#fff3cc", "#e9b566"][i % 4]}"/>`;
  });
  // Both ovals are drawn around the origin and placed with the same point and turn, so the yolk
  // keeps its offset inside a tilted white. The fades use picture coordinates instead and follow x
  // and y by themselves.
  const egg = (x: number, y: number, turn: number) =>
    `${sheet({ path: place(disc([0, 0], 52, 34), [x, y], { turn }), fill: fade("0 #ffffff, 1 #ead7c8", { from: [x, y - 34], to: [x, y + 34] }), lift: 5, shadow: "#7a3a20" })}${sheet({ path: place(disc([-4, 2], 27, 18), [x, y], { turn }), fill: fade("0 #ffc25a, 1 #e07a2c", { from: [x, y - 18], to: [x, y + 18] }), rim: { color: "#fff0c0", toward: [0.4, -0.8], width: 3 } })}`;
  const onions = Array.from({ length: 30 }, () => {
    const [x, y] = [bowl[0] + between(-190, 60), bowl[1] + between(-26, 46)];
    return `<ellipse cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" rx="9" ry="5.500" fill="none" stroke="${between(0, 1) > 0.5 ? "#6fa860" : "#a9d080"}" stroke-width="4" transform="rotate(${between(-50, 50).toFixed(0)} ${x.toFixed(0)} ${y.toFixed(0)})"/>`;
  });
  const stick = (y: number, turn: number) =>
    sheet({
      path: place("M-330 -7L330 -3.500L330 3.500L-330 7Z", [800, y], { turn }),
      fill: fade("0 #8a4a3a, 1 #4a2430", { from: [0, y - 10], to: [0, y + 10] }),
      lift: 5,
      shadow: "#2a1018",
      rim: { color: "#ffc9a0", toward: [0, -1], width: 2.5 },
    });
  const body = `M${bowl[0] - rx} ${bowl[1]}C${bowl[0] - rx + 14} ${bowl[1] + 150} ${bowl[0] - 160} ${bowl[1] + 224} ${bowl[0] - 104} ${bowl[1] + 236}L${bowl[0] + 104} ${bowl[1] + 236}C${bowl[0] + 160} ${bowl[1] + 224} ${bowl[0] + rx - 14} ${bowl[1] + 150} ${bowl[0] + rx} ${bowl[1]}Z`;
  // The soup oval and the clip path repeat the same centre and radii, so change them together.
  // Strands and onions are inside the clip; the eggs and sticks come after it and may stand out
  // over the rim.
  return photo(`${behind("0 #3a2238, 0.5 #6b3a44, 1 #8a4a44")}${farLights(16, [20, 60, 1060, 330], ["#ffb877", "#ff8f66", "#ffe0a8"], 44, 12)}
    ${lantern([170, 10], 2.7)}${lantern([420, -30], 2.1)}${lantern([930, -6], 2.5)}
    ${board(-20, 560, 1120, 300, "#c98a62", "#6b3a3a", 12)}<path d="M-20 640H1100M-20 738H1100" stroke="#5a2c34" stroke-width="4" opacity=".35"/>
    ${haze([bowl[0], 726], 250, 24, "#2a1018", 0.6, 12)}
    ${sheet({
      path: body,
      fill: fade("0 #f08464, 0.5 #c64e39, 1 #7a2a30", { from: [840, 480], to: [330, 720] }),
      shades: [{ color: "#ffd0a8", opacity: 0.6, around: [760, 540], radius: 180, stops: "0 0.7, 1 0" }],
      rim: { color: "#ffd9c0", toward: [0.6, -0.4], width: 5 },
    })}
    <path d="${ribbon(
      [
        [bowl[0] - 262, bowl[1] + 74],
        [bowl[0] - 120, bowl[1] + 122],
        [bowl[0], bowl[1] + 132],
        [bowl[0] + 120, bowl[1] + 122],
        [bowl[0] + 262, bowl[1] + 74],
      ],
      () => 9,
    )}" fill="#fff0dc" opacity=".8"/>
    ${sheet({ path: disc(bowl, rx, ry), fill: fade("0 #fff3e4, 1 #d99a84", { from: [800, 400], to: [300, 560] }) })}
    ${sheet({ path: disc([bowl[0], bowl[1] + 5], rx - 20, ry - 15), fill: fade("0 #e9a04e, 1 #a8562c", { from: [760, 410], to: [360, 560] }) })}
    <clipPath id="soup"><path d="${disc([bowl[0], bowl[1] + 5], rx - 20, ry - 15)}"/></clipPath><g clip-path="url(#soup)">${strands.join("")}${onions.join("")}</g>
    ${sheet({ path: `M650 420L716 330L806 372L764 470Z`, fill: fade("0 #4f6a58, 1 #1f3230", { from: [780, 340], to: [660, 460] }), lift: 5, shadow: "#5a2010", rim: { color: "#a9c9a0", toward: [0.5, -0.8], width: 3 } })}
    ${egg(604, 456, -8)}${egg(690, 494, 14)}
    ${stick(436, -12)}${stick(462, -9)}
    ${steam([450, 400], 330, 34, 0.6, 60)}${steam([640, 380], 290, 26, 0.45, 50)}`);
}

/** A desk at night, with a lamp, a laptop and a cat. */
export function desk() {
  const lamp: Point = [316, 330];
  const moon: Point = [760, 150];
  // The heights look irregular but are fixed: (i * 53) % 80 gives 0, 53, 26, 79 and so on, so tops
  // lie between 330 and 409. Steps of 66 leave a gap of 4 between houses 62 wide.
  const roofs = Array.from({ length: 9 }, (_, i) => {
    const [x, top] = [470 + i * 66, 330 + ((i * 53) % 80)];
    const lit =
      i % 3 === 1
        ? `<path d="${slab(x + 16, top + 26, 12, 16)}${slab(x + 36, top + 56, 12, 16)}" fill="#ffd58c"/>`
        : "";
    return `<path d="${slab(x, top, 62, 300)}" fill="${i % 2 ? "#2a3260" : "#333d70"}"/>${lit}`;
  });
  const ticks = Array.from({ length: 12 }, (_, i) =>
    place("M-2 -50L2 -50L2 -42L-2 -42Z", [150, 130], { turn: i * 30 }),
  );
  // Drawn around the origin so that the shade and the glowing oval at its opening can both be
  // placed at lamp with a turn of -14. Different turns would pull the two apart.
  const shade = "M-70 40L70 40L34 -44L-34 -44Z";
  // The night sky, moon and roofs need the pane's clip path, or they would spread over the wall.
  // The lamp's arm ends at a point taken from lamp, but its foot and stand are fixed numbers, so
  // moving lamp only stretches the arm.
  return photo(`${behind("0 #231f45, 0.6 #35295a, 1 #4a3060")}
    ${board(446, 30, 560, 500, "#5a4a80", "#3a2c60", 8)}
    <clipPath id="pane"><path d="${slab(466, 50, 520, 460)}"/></clipPath><g clip-path="url(#pane)">${behind("0 #131a40, 0.6 #34407a, 1 #6f6496")}${halo("0 #fff6dc 0.8, 0.3 #c9c4e0 0.35, 1 #c9c4e0 0", moon, 300)}${stars(120, 420, moon, 5)}
    ${sheet({ path: disc(moon, 48), fill: fade("0 #fffbef, 1 #ffe2ba", { from: [740, 110], to: [780, 200] }) })}${roofs.join("")}</g>
    ${board(716, 40, 18, 480, "#6b5a92", "#43346a", 4)}${board(456, 268, 540, 16, "#6b5a92", "#43346a", 4)}
    ${sheet({ path: disc([150, 130], 66), fill: fade("0 #efe0dc, 1 #a890b0", { from: [190, 70], to: [110, 190] }), lift: 6, shadow: "#0f0c24" })}<path d="${ticks.join("")}" fill="#4a3060"/><path d="${place("M-3 4L3 4L2 -44L-2 -44Z", [150, 130], { turn: 0 })}${place("M-4 4L4 4L3 -30L-3 -30Z", [150, 130], { turn: 60 })}" fill="#2a1d40"/>
    ${shine([lamp[0] + 30, 500], 330, "#ffbf7a", 0.42)}
    ${board(-20, 596, 1120, 260, "#b97a64", "#4a2a48", 12)}<ellipse cx="360" cy="660" rx="330" ry="70" fill="#ffdca0" opacity=".55" style="filter:blur(26px)"/>
    <path d="M${lamp[0] - 50} ${lamp[1] + 44}L${lamp[0] + 90} ${lamp[1] + 30}L640 650L60 650Z" fill="#ffe3a8" opacity=".2" style="filter:blur(14px)"/>
    <path d="${ribbon(
      [
        [206, 640],
        [190, 500],
        [214, 380],
        [lamp[0] - 10, lamp[1] - 44],
      ],
      () => 11,
    )}" fill="#7a2f34"/>${sheet({ path: disc([208, 644], 64, 15), fill: fade("0 #e0664c, 1 #8d3033", { from: [250, 630], to: [160, 660] }), lift: 4, shadow: "#2a1430" })}
    ${sheet({ path: place(shade, lamp, { turn: -14 }), fill: fade("0 #f08464, 1 #a93c2d", { from: [lamp[0] + 50, lamp[1] - 30], to: [lamp[0] - 50, lamp[1] + 40] }), rim: { color: "#ffd0b4", toward: [0.3, -0.9], width: 4 } })}<path d="${place(disc([0, 41], 66, 9), lamp, { turn: -14 })}" fill="#fff3cc"/>
    ${sheet({ path: "M410 480L690 480L700 640L400 640Z", fill: fade("0 #4a4470, 1 #2a2448", { from: [0, 480], to: [0, 640] }), lift: 5, shadow: "#1d1028", rim: { color: "#ffd9b0", toward: [-0.6, -0.7], width: 3 } })}
    <path d="M422 492L678 492L686 628L414 628Z" fill="#e9eef8"/>${[0, 1, 2, 3, 4, 5].map((i) => `<path d="${slab(440, 510 + i * 18, [190, 214, 150, 204, 176, 70][i]!, 6)}" fill="${i === 5 ? "#c64e39" : "#8f98bd"}"/>`).join("")}
    ${sheet({ path: "M396 640L704 640L742 690L358 690Z", fill: fade("0 #7a7098, 1 #4a4068", { from: [0, 640], to: [0, 690] }), lift: 6, shadow: "#1d1028", rim: { color: "#ffe0bc", toward: [-0.3, -0.9], width: 3 } })}<path d="M414 648L686 648L706 670L394 670Z" fill="#2f2850" opacity=".7"/>
    ${steam([262, 640], 90, 9, 0.5, 8)}${cup([270, 730], { scale: 0.84, light: "#fff0dc", dark: "#b98a84", flip: true })}
    ${companion("cat", [886, 700], { scale: 0.84, flip: true, coat: ["#8a6a80", "#241a38"], glow: "#ffd9a8", toward: [-0.8, -0.5], wears: "bow", shadow: "#1d1028" })}`);
}
