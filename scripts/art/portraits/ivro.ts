import { contour, fade, random, sheet, type Point } from "../paint";
import { backdrop, ear, face, kerchief, lock, neck, pose, pullover, sun, type Sitter, type Tones } from "./figure";

/** Ivro, who knows every path up the mountain. */
export function ivro(): Sitter {
  const tones: Tones = {
    skin: "#f0bd94",
    blush: "#e4795c",
    shadow: "#c27d5e",
    light: "#ffe8ca",
    lip: "#cb7560",
    hair: "#9a5f35",
    iris: "#5f8058",
    line: "#3d2220",
  };
  const head = pose([482, 446], 1.36, -6);
  const { put, at } = head;
  const hairFill = fade("0 #e3ae6c, 0.5 #a9693a, 1 #6b3d2a", { from: [690, 170], to: [330, 560] });
  const shine = ["#f0c58a", "#d3955a", "#7d4a2e", "#c07f48"];
  const rim = { color: "#fff3d6", toward: [0.8, -0.6] as Point, width: 4 };
  const soft = { fill: hairFill, lift: 5, shadow: "#6b3a24" };
  const backHair = sheet({
    path: put(
      "M0 -210C-84 -208 -126 -160 -126 -74C-128 -40 -118 0 -106 20L106 20C120 0 130 -40 128 -74C128 -160 84 -208 0 -210Z",
    ),
    fill: hairFill,
  });
  // Tousled: tufts that all start on the crown and end where they like.
  const tuft = (outer: string, inner: string, seed: number, count: number) =>
    lock(head, outer, inner, seed, shine, count, { ...soft, rim });
  const hair = [
    tuft("40 -200, 96 -204, 138 -150, 140 -84, 118 -22", "36 -192, 60 -140, 92 -104, 104 -66, 117 -23", 3, 12),
    tuft(
      "-30 -204, -94 -196, -138 -142, -142 -76, -116 -14",
      "-26 -196, -54 -140, -88 -100, -102 -62, -115 -15",
      4,
      12,
    ),
    tuft("10 -206, 60 -222, 112 -184, 118 -132, 86 -84", "4 -196, 26 -160, 54 -132, 70 -106, 85 -85", 5, 11),
    tuft("20 -214, -52 -226, -112 -184, -118 -128, -88 -80", "24 -200, -16 -168, -48 -140, -74 -112, -87 -81", 6, 12),
    tuft("-36 -200, 8 -236, 74 -222, 70 -150, 22 -92", "-34 -190, -14 -160, 6 -140, 14 -114, 21 -93", 7, 14),
    tuft("0 -214, 34 -238, 70 -240, 100 -222", "44 -198, 58 -204, 80 -212, 99 -221", 9, 6),
  ];
  const { between, next } = random(5);
  const freckles = Array.from({ length: 34 }, () => {
    const side = next() > 0.5 ? 1 : -1;
    const [x, y] = at([side * between(6, 78) + 4, between(22, 52)]);
    return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${between(1.8, 3.4).toFixed(1)}" fill="#b0623f" opacity="${between(0.35, 0.7).toFixed(2)}"/>`;
  });
  const ridge = (line: string, seed: number, life: number, top: string, foot: string, y: number) =>
    sheet({
      path: `M${contour(line, seed, life)
        .map((point) => point.map((v) => v.toFixed(1)).join(" "))
        .join("L")}L1000 1300L-40 1300Z`,
      fill: fade(`0 ${top}, 1 ${foot}`, { from: [0, y], to: [0, y + 420] }),
      rim: { color: "#fffaf0", toward: [0.5, -0.85], width: 4 },
    });
  const snow = "M150 560L204 664L176 650L160 690L138 646L104 676Z";
  const jacket = { light: "#a9c39a", middle: "#6f9a78", deep: "#3f6a58" };
  const strap = (path: string) =>
    sheet({
      path,
      fill: fade("0 #8a6a50, 1 #4f3a36", { from: [640, 780], to: [330, 1200] }),
      lift: 6,
      shadow: "#24382f",
      rim: { color: "#ffe9cf", toward: [0.5, -0.8], width: 4 },
    });
  const zip = `<path d="M500 830V1300" stroke="#2f5347" stroke-width="9"/><path d="M500 830V1300" stroke="#e9dfb8" stroke-width="4" stroke-dasharray="9 9"/>`;
  return {
    behind: `${backdrop("0 #9cc3c9, 0.4 #d3e2cf, 0.7 #fbeecb, 1 #efd9a8")}${sun("#fffdec", "#fbe7b4", "#d9dcae")}
    ${ridge("-40 700, 60 620, 150 556, 250 690, 330 740, 480 800, 700 780, 800 660, 880 590, 1000 690", 3, 6, "#a9c0be", "#e3e6cf", 560)}<path d="${snow}M880 594L926 664L896 656L876 688L850 640Z" fill="#fffdf6" opacity=".9"/>
    ${ridge("-40 880, 140 830, 320 900, 620 880, 820 800, 1000 850", 8, 8, "#86ab98", "#bcd0a8", 800)}${ridge("-40 1060, 200 1020, 500 1080, 800 990, 1000 1020", 12, 7, "#5f8f78", "#8fb489", 990)}`,
    figure: `${backHair}${pullover(jacket)}${zip}${neck(head, tones, true)}
    ${strap("M300 806C330 790 352 780 372 772C360 900 352 1100 356 1300L296 1300C284 1120 286 930 300 806Z")}${strap("M628 770C650 780 676 790 700 804C712 930 716 1120 704 1300L646 1300C648 1100 640 900 628 770Z")}
    ${kerchief("#f28a6b", "#ad3b2b")}${ear(head, tones, 1)}${ear(head, tones, -1)}${face(head, tones, { look: 4, strong: true, under: freckles.join("") })}${hair.join("")}`,
  };
}
