import { companion } from "../animals";
import { fade, ribbon, sheet, type Point } from "../paint";
import { backdrop, collar, ear, face, lock, neck, pose, pullover, sun, type Sitter, type Tones } from "./figure";

/** Kestin, who keeps a lighthouse, with his cat. */
export function kestin(): Sitter {
  const tones: Tones = {
    skin: "#e9b795",
    blush: "#d47a66",
    shadow: "#b3735f",
    light: "#ffe3c8",
    lip: "#c0705f",
    hair: "#2f2c3d",
    iris: "#4f6f86",
    line: "#231b2b",
  };
  const head = pose([486, 446], 1.36, 4);
  const { put, at, unit } = head;
  const hairFill = fade("0 #6b6478, 0.45 #37334a, 1 #1f1b2e", { from: [690, 170], to: [330, 560] });
  const shine = ["#7f788c", "#a59aa6", "#4a445a", "#1f1b2e"];
  const rim = { color: "#ffe9d2", toward: [0.8, -0.6] as Point, width: 4, opacity: 0.9 };
  const backHair = sheet({
    path: put(
      "M0 -214C-84 -212 -128 -160 -128 -74C-130 -40 -122 -10 -104 10L104 10C122 -10 132 -40 130 -74C130 -160 84 -212 0 -214Z",
    ),
    fill: hairFill,
  });
  const soft = { fill: hairFill, lift: 5, shadow: "#5a3038" };
  const hair =
    lock(
      head,
      "-56 -190, -92 -186, -126 -140, -130 -74, -114 -14, -104 6",
      "-54 -184, -74 -146, -92 -110, -98 -66, -100 -26, -102 4",
      4,
      shine,
      11,
      soft,
    ) +
    lock(
      head,
      "-60 -192, 0 -238, 78 -226, 128 -166, 132 -84, 118 -20, 106 4",
      "-62 -184, -30 -124, 30 -104, 76 -108, 98 -74, 102 -36, 104 2",
      8,
      shine,
      26,
      { ...soft, rim },
    ) +
    lock(
      head,
      "-58 -190, -40 -232, 30 -244, 92 -214, 112 -168",
      "-60 -186, -36 -160, 16 -158, 66 -164, 110 -160",
      6,
      shine,
      12,
      { ...soft, rim, lift: 3 },
    );
  const stubble = sheet({
    path: put(
      "M-97 30C-90 72 -72 98 -47 115C-29 127 -14 131 2 131C18 131 33 127 51 115C75 98 92 72 98 30C84 60 60 56 40 54C20 50 -16 50 -38 54C-60 58 -84 60 -97 30Z",
    ),
    fill: "#5a4a58",
    opacity: 0.17,
    blur: 5,
  });
  const lens = (side: number) => {
    const [x, y] = at([side * 46.5 - 3, 1]);
    return `<ellipse cx="${x}" cy="${y}" rx="${37 * unit}" ry="${32 * unit}" fill="#ffffff" fill-opacity=".1" stroke="#3a2a3a" stroke-width="7.500"/><ellipse cx="${x}" cy="${y - 1.5}" rx="${37 * unit}" ry="${32 * unit}" fill="none" stroke="#a8766a" stroke-width="2.500"/>
      <path d="${put(
        ribbon(
          [
            [side * 46.5 - 22, -13],
            [side * 46.5 - 14, -20],
          ],
          () => 3,
        ),
      )}" fill="#ffffff" opacity=".7"/>`;
  };
  const glasses = `${lens(-1)}${lens(1)}<path d="${put(ribbon("-14 -6, -3 -12, 8 -6", () => 5))}${put(ribbon("80 -6, 104 -10", () => 5))}${put(ribbon("-86 -6, -106 -10", () => 5))}" fill="#3a2a3a"/>`;
  const wool = { light: "#7f96b5", middle: "#4f6a90", deep: "#2c3f63", stitch: "#1f2f50" };
  const roll = collar(wool);
  const moonlit = `${backdrop("0 #5f82a6, 0.4 #93b0c3, 0.62 #d9dfd8, 0.621 #7f9fb5, 1 #41608a")}${sun("#fffaf0", "#e9dccb", "#b9c3c9")}`;
  // The lighthouse stands where cards that crop the picture still show it.
  const tower = `<path d="M788 800C800 770 850 752 960 748L960 812L770 812Z" fill="#3f5a7c"/>
    ${sheet({ path: "M842 770L856 470L904 470L918 770Z", fill: fade("0 #fff6e8, 1 #b9c0cc", { from: [918, 500], to: [842, 760] }) })}
    <path d="M853 530L907 530L909.500 590L850.500 590ZM847.500 650L912.500 650L915 710L844.500 710Z" fill="#c64e39"/>
    <path d="M846 470H914V458H846ZM860 458H900V418H860ZM854 418L880 388L906 418Z" fill="#33425f"/><rect x="866" y="424" width="28" height="30" fill="#ffe7a8"/>
    <path d="M866 430L420 330L420 440L866 450Z" fill="#fff3cf" opacity=".26"/><circle cx="880" cy="439" r="54" fill="#ffe7a8" opacity=".55" style="filter:blur(18px)"/>`;
  const waves = Array.from({ length: 30 }, (_, i) => {
    const [x, y, w] = [(i * 337) % 1000, 812 + i * 15, 40 + ((i * 53) % 90)];
    return `M${x - w} ${y}q${w} -7 ${2 * w} 0q${-w} 6 ${-2 * w} 0Z`;
  });
  return {
    behind: `${moonlit}${tower}<path d="${waves.join("")}" fill="#d9e6ee" opacity=".3"/>`,
    figure: `${backHair}${pullover(wool)}${roll.back}${neck(head, tones, true)}${roll.front}${ear(head, tones, 1)}${ear(head, tones, -1)}
    ${face(head, tones, { look: -3, strong: true, under: stubble })}${hair}${glasses}`,
    beside: companion("cat", [250, 856], {
      scale: 0.56,
      flip: true,
      coat: ["#f3b680", "#a8603f"],
      glow: "#fff0dc",
      wears: "bow",
    }),
  };
}
