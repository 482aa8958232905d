import { companion } from "../animals";
import { disc, fade, place, sheet, type Point } from "../paint";
import { background, backdrop, dim, halo, haze, streaks, W, water } from "../scene";

/** The sun goes into the sea; a sail is still out there. */
export function horizon() {
  const sea = 1180;
  const sun: Point = [660, sea - 42];
  const sail: Point = [330, sea + 16];
  const on = (path: string) => place(path, sail, { scale: 1.15 });
  const boat = `${sheet({
    path: on("M4 -12L4 -132C48 -100 66 -54 70 -12Z"),
    fill: fade("0 #ef8263, 1 #b9412f", { from: [sail[0] + 70, sail[1] - 130], to: [sail[0], sail[1]] }),
    rim: { color: "#ffe0c8", toward: [0.8, -0.5], width: 3 },
  })}${sheet({ path: on("M-6 -12L-6 -116C-34 -78 -46 -44 -48 -12Z"), fill: "#fff1de" })}<path d="${on("M-62 -6L78 -6C70 10 56 18 40 18L-30 18C-46 18 -56 10 -62 -6Z")}" fill="#6b4258"/>`;
  const planks = Array.from({ length: 17 }, (_, i) => {
    const near = (part: number) => 1850 + 560 * part ** 1.25;
    const [top, foot] = [near(i / 17), near((i + 1) / 17) - 3 - i * 0.35];
    const right = (y: number) => 470 + (y - 1850) * 0.52;
    return sheet({
      path: `M-60 ${top}L${right(top)} ${top}L${right(foot)} ${foot}L-60 ${foot}Z`,
      fill: fade("0 #c08a83, 1 #80505f", { from: [right(top), top], to: [-40, foot] }),
      shades: [dim("#5a3450", [0, foot], [120, top], 0.5)],
      rim: { color: "#ffdcc0", toward: [0.2, -1], width: 2.6, opacity: 0.9 },
    });
  });
  const posts = [
    [448, 1838, 22, 30],
    [560, 2040, 32, 400],
  ].map(([x, y, w, h]) =>
    sheet({
      path: `${disc([x!, y!], w!, w! * 0.4)}M${x! - w!} ${y}L${x! + w!} ${y}L${x! + w!} ${y! + h!}L${x! - w!} ${y! + h!}Z`,
      fill: fade("0 #b77f7b, 1 #583550", { from: [x! + w!, 0], to: [x! - w!, 0] }),
      rim: { color: "#ffdcc0", toward: [0.9, -0.4], width: 4 },
    }),
  );
  return background(`${backdrop("0 #8c8fb8, 0.3 #c3a9c0, 0.58 #eebfb4, 0.82 #fbd6a9, 1 #ffe6b8", 0, sea)}${halo("0 #fffbe8 1, 0.2 #fff0cd 0.8, 0.5 #ffdfae 0.34, 1 #ffd8a8 0", sun, 880, sea)}
    ${streaks("240 330 330 18, 520 380 250 13, 850 560 300 17, 640 600 220 11, 180 770 260 13, 880 860 240 12, 380 960 260 9", "#e6bcc0", "#fff0d6", 0.85)}
    <clipPath id="sky"><rect width="${W}" height="${sea}"/></clipPath><g clip-path="url(#sky)">${sheet({ path: disc(sun, 158), fill: fade("0 #fffdf2, 1 #ffe3ac", { from: [0, sun[1] - 158], to: [0, sun[1] + 60] }) })}</g>
    ${haze([W / 2, sea - 6], 760, 16, "#fff0d2", 0.7, 12)}
    ${water(sea, { stops: "0 #f9d4ac, 0.08 #e2a9a4, 0.3 #a8819f, 0.62 #6d6390, 1 #3d3f69", dark: "#4a4274", light: "#f6c9b4", glitter: "#fff2d0", path: sun[0], seed: 8 })}
    ${boat}<path d="M262 1210q70 -8 140 0q-70 9 -140 0Z" fill="#5a3d5c" opacity=".45"/>
    ${posts[0]}<path d="M-60 1852L470 1852L764 2420L-60 2420Z" fill="#4a2f4c"/>${planks.join("")}${posts[1]}${companion("cat", [262, 1952], { scale: 0.94, coat: ["#8a5b6e", "#3d2a4a"], glow: "#ffe0ba", wears: "bow", shadow: "#3d2a4a" })}`);
}
