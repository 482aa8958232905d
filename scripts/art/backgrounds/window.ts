import { companion } from "../animals";
import { contour, disc, fade, place, random, ribbon, sheet, type Point } from "../paint";
import { background, backdrop, dim, halo, haze, land, streaks, type Air } from "../scene";

const arch = (left: number, right: number, top: number, foot: number) => {
  const r = (right - left) / 2;
  return `M${left} ${foot}L${left} ${top + r}A${r} ${r} 0 0 1 ${right} ${top + r}L${right} ${foot}Z`;
};

/** A tall window in the evening; a rabbit on the sill sees the light go. */
export function window() {
  const sun: Point = [660, 1040];
  const air: Air = { mist: "#f3b9a4", warm: "#ffe2bd", edge: "#fff0d8", lamp: sun, reach: 900 };
  const far = contour("-60 1330, 160 1260, 330 1310, 520 1250, 720 1330, 900 1260, 1140 1300", 5, 12);
  const near = contour("-60 1470, 200 1500, 440 1440, 700 1500, 900 1450, 1140 1480", 9, 10);
  const { between } = random(6);
  const roofs = Array.from({ length: 11 }, (_, i) => {
    const [x, w, h] = [120 + i * 82, between(36, 52), between(60, 120)];
    const y = 1640 + between(-30, 40);
    return `<path d="M${x - w} 1940V${y}L${x} ${y - h * 0.55}L${x + w} ${y}V1940Z" fill="${i % 3 ? "#a55f68" : "#b87070"}"/><path d="M${x - w - 8} ${y + 4}L${x} ${y - h * 0.55 - 8}L${x + w + 8} ${y + 4}L${x + w} ${y + 8}L${x} ${y - h * 0.5}L${x - w} ${y + 8}Z" fill="#7f4455"/>${i % 2 ? `<rect x="${x - 9}" y="${y + 22}" width="18" height="24" rx="2" fill="#ffe0a3"/>` : ""}`;
  }).join("");
  const outside = `${backdrop("0 #c58fa4, 0.4 #eab2ab, 0.72 #fbd5b5, 1 #f7c09f", 300, 1500)}
    ${halo("0 #fffaea 1, 0.2 #fff0d0 0.7, 0.5 #ffe0b8 0.3, 1 #ffdcb8 0", sun, 760)}
    ${streaks("360 760 260 14, 800 660 220 12, 760 900 180 9, 300 980 190 9", "#f7d4cb", "#fff0da")}
    ${sheet({ path: disc(sun, 112), fill: fade("0 #fffef6, 1 #ffedcb", { from: [0, 920], to: [0, 1160] }) })}
    ${land(far, "#cd8f93", "#a86a7c", 230, air)}${haze([400, 1400], 420, 30, "#ffe6d0", 0.5)}${land(near, "#bd7478", "#8f4f62", 300, air)}${roofs}${haze([540, 1850], 560, 90, "#f0b39e", 0.7, 40)}`;

  const wood = (path: string, from: Point, to: Point, lift = 6) =>
    sheet({
      path,
      fill: fade("0 #fffaf2, 1 #eecdc2", { from, to }),
      lift,
      shadow: "#7a3f4c",
      rim: { color: "#ffffff", toward: [0.5, -0.8], width: 3 },
    });
  const bars = [
    wood("M526 290L554 290L554 1900L526 1900Z", [526, 0], [554, 0], 5),
    wood("M170 870L910 870L910 894L170 894Z", [0, 870], [0, 894], 5),
    wood("M170 1384L910 1384L910 1408L170 1408Z", [0, 1384], [0, 1408], 5),
  ];
  // Gathered at the ribbon, wide above and below it.
  const curtain = (side: number) => {
    const x = (value: number) => 540 + side * value;
    const path = `M${x(560)} 190L${x(215)} 190C${x(220)} 620 ${x(262)} 1080 ${x(424)} 1420C${x(380)} 1590 ${x(350)} 1820 ${x(330)} 2420L${x(560)} 2420Z`;
    const folds = [0.2, 0.4, 0.6, 0.8].map((part) =>
      ribbon(
        [
          [x(215 + part * 300), 190],
          [x(232 + part * 300), 700],
          [x(330 + part * 200), 1200],
          [x(436 + part * 70), 1420],
          [x(390 + part * 130), 1700],
          [x(340 + part * 200), 2420],
        ],
        (at) => 12 - 5 * Math.sin(Math.PI * at),
      ),
    );
    return `${sheet({
      path,
      fill: fade("0 #f7dcd3, 0.6 #e9b6ae, 1 #d0898b", { from: [x(220), 300], to: [x(560), 1900] }),
      shades: [
        dim("#b26577", [x(560), 900], [x(330), 1000], 0.6),
        { color: "#fff3e2", opacity: 0.6, from: [x(230), 900], to: [x(360), 1000], stops: "0 0.7, 1 0" },
      ],
      lift: 8,
      shadow: "#6b3346",
      rim: { color: "#fff2e4", toward: [-side, -0.1], width: 4, opacity: 0.8 },
    })}<path d="${folds.join("")}" fill="#b56c78" opacity=".3"/>${sheet({
      path: ribbon(
        [
          [x(418), 1404],
          [x(470), 1436],
          [x(560), 1426],
        ],
        () => 30,
      ),
      fill: fade("0 #e2664b, 1 #a93c2d", { from: [0, 1390], to: [0, 1450] }),
      lift: 4,
    })}`;
  };
  const cup: Point = [730, 1912];
  const steam = [-14, 14].map((dx, i) =>
    ribbon(
      [
        [cup[0] + dx, cup[1] - 96],
        [cup[0] + dx + 16, cup[1] - 150],
        [cup[0] + dx - 12, cup[1] - 200],
        [cup[0] + dx + 10, cup[1] - 262 - i * 30],
      ],
      (p) => 15 * Math.sin(Math.PI * p),
    ),
  );
  const tea = `<path d="${steam.join("")}" fill="#fff4e8" opacity=".6" style="filter:blur(4px)"/>
    ${sheet({
      path: ribbon(
        [
          [cup[0] + 44, cup[1] - 66],
          [cup[0] + 84, cup[1] - 62],
          [cup[0] + 78, cup[1] - 28],
          [cup[0] + 34, cup[1] - 20],
        ],
        () => 12,
      ),
      fill: "#b94632",
    })}
    ${sheet({
      path: place("M-54 -82L54 -82C54 -36 40 -4 22 0L-22 0C-40 -4 -54 -36 -54 -82Z", cup),
      fill: fade("0 #ea7659, 1 #b23f2f", { from: [cup[0] + 30, cup[1] - 80], to: [cup[0] - 40, cup[1]] }),
      rim: { color: "#ffd3bd", toward: [0.6, -0.7], width: 4 },
      lift: 5,
      shadow: "#6b3346",
    })}`;
  const sill = `${wood("M90 1912L990 1912L1016 1978L64 1978Z", [0, 1906], [0, 1980], 12)}${wood("M104 1978L976 1978L976 2008L104 2008Z", [0, 1978], [0, 2020], 10)}`;
  const panel = (left: number, right: number) =>
    `<path d="M${left} 2080H${right}V2420H${left}Z" fill="none" stroke="#f6d2c8" stroke-width="9" opacity=".55"/><path d="M${left + 8} 2088H${right - 6}V2420" fill="none" stroke="#a55f6c" stroke-width="5" opacity=".4"/>`;
  return background(`${backdrop("0 #dfa9a6, 0.5 #d99d9c, 1 #b97680")}
    ${wood(arch(112, 968, 250, 1930), [900, 300], [200, 1900], 16)}
    <clipPath id="pane"><path d="${arch(166, 914, 304, 1930)}"/></clipPath><g clip-path="url(#pane)">${outside}${bars.join("")}
    <path d="${arch(166, 914, 304, 1930)}" fill="none" stroke="#7a3f4c" stroke-width="16" opacity=".3" style="filter:blur(7px)"/></g>
    ${panel(120, 500)}${panel(580, 960)}${sill}
    ${companion("rabbit", [352, 1946], { scale: 1.2, coat: ["#fff3e6", "#d9a9a4"], glow: "#fffaf0", wears: "scarf" })}
    ${tea}${curtain(-1)}${curtain(1)}
    ${sheet({ path: "M-40 158L1120 158L1120 196L-40 196Z", fill: fade("0 #fff2e4, 1 #c98d86", { from: [0, 158], to: [0, 198] }), lift: 10, shadow: "#6b3346" })}`);
}
