import { disc, fade, mix, place, ribbon, sheet, type Moving, type Picture, type Point } from "./paint";

const SIDE = 240;
const CORAL = "#d9583f";
const INK = "#3d2530";

type Friend = { coat: [light: string, dark: string]; ears: string; inner: string; muzzle: string };

const friends: Record<"cat" | "rabbit" | "bear", Friend> = {
  cat: {
    coat: ["#ffcf9c", "#e08e57"],
    ears: "M-66 -20C-76 -58 -74 -88 -64 -92C-50 -92 -30 -76 -18 -62ZM66 -20C76 -58 74 -88 64 -92C50 -92 30 -76 18 -62Z",
    inner:
      "M-58 -40C-62 -62 -62 -76 -58 -80C-48 -76 -38 -68 -32 -60ZM58 -40C62 -62 62 -76 58 -80C48 -76 38 -68 32 -60Z",
    muzzle: "#fff3e2",
  },
  rabbit: {
    coat: ["#ffffff", "#dcd3e2"],
    ears: `${place("M-17 10C-30 -34 -26 -84 -4 -86C18 -84 24 -34 17 10Z", [-32, -50], { turn: -12 })}${place("M-17 10C-30 -34 -26 -84 -4 -86C18 -84 24 -34 17 10Z", [34, -50], { turn: 14 })}`,
    inner: `${place("M-7 4C-14 -28 -12 -62 -3 -66C8 -62 12 -28 8 4Z", [-32, -52], { turn: -12 })}${place("M-7 4C-14 -28 -12 -62 -3 -66C8 -62 12 -28 8 4Z", [34, -52], { turn: 14 })}`,
    muzzle: "#fffafa",
  },
  bear: {
    coat: ["#c99a72", "#8a5c48"],
    ears: disc([-52, -52], 25) + disc([52, -52], 25),
    inner: disc([-52, -52], 12) + disc([52, -52], 12),
    muzzle: "#f3d9bd",
  },
};

type Mood = "smile" | "laugh" | "sleep" | "grumpy" | "cry" | "shy" | "wonder" | "love";

const arc = (x: number, y: number, up: number) =>
  ribbon(
    [
      [x - 13, y],
      [x, y - up],
      [x + 13, y],
    ],
    (p) => 3 + 3 * Math.sin(Math.PI * p),
  );

function eyes(mood: Mood): string {
  const at = 31;
  if (mood === "laugh" || mood === "shy") return `<path d="${arc(-at, 4, 12)}${arc(at, 4, 12)}" fill="${INK}"/>`;
  if (mood === "sleep") return `<path d="${arc(-at, -2, -10)}${arc(at, -2, -10)}" fill="${INK}"/>`;
  if (mood === "love") {
    const heart = "M0 15C-20 0 -20 -14 -9 -14C-3 -14 0 -9 0 -6C0 -9 3 -14 9 -14C20 -14 20 0 0 15Z";
    return `<path d="${place(heart, [-at, -2])}${place(heart, [at, -2])}" fill="${CORAL}"/>`;
  }
  const wide = mood === "wonder" || mood === "cry";
  const eye = (x: number) =>
    `<ellipse cx="${x}" cy="0" rx="${wide ? 10.5 : 8.5}" ry="${wide ? 12 : 10}" fill="${INK}"/><circle cx="${x + 3}" cy="-4" r="3.4" fill="#ffffff"/><circle cx="${x - 3}" cy="4" r="1.7" fill="#ffffff" opacity=".8"/>`;
  const brows =
    mood === "grumpy"
      ? `<path d="${ribbon("-44 -18, -30 -14, -18 -8", () => 5)}${ribbon("44 -18, 30 -14, 18 -8", () => 5)}" fill="${INK}"/>`
      : mood === "cry"
        ? `<path d="${ribbon("-42 -12, -32 -20, -20 -22", () => 4)}${ribbon("42 -12, 32 -20, 20 -22", () => 4)}" fill="${INK}"/>`
        : "";
  return eye(-at) + eye(at) + brows;
}

function mouth(mood: Mood): string {
  const line = (points: string) =>
    `<path d="${ribbon(points, (p) => 2.4 + 1.6 * Math.sin(Math.PI * p))}" fill="${INK}"/>`;
  if (mood === "laugh")
    return `<path d="M-13 25C-8 23 8 23 13 25C13 40 6 46 0 46C-6 46 -13 40 -13 25Z" fill="#8f3128"/><path d="M-7 41C-4 36 4 36 7 41C4 46 -4 46 -7 41Z" fill="#f08a6c"/>`;
  if (mood === "wonder") return `<ellipse cx="0" cy="32" rx="5.5" ry="7" fill="#8f3128"/>`;
  if (mood === "grumpy" || mood === "cry") return line("-10 34, 0 28, 10 34");
  return line("-13 26, -7 32, 0 27") + line("0 27, 7 32, 13 26");
}

type Pose = { mood: Mood; tilt?: number; lift?: number; paw?: number };

/** One of the three from the front, in the middle of the picture. `paw` raises the right one, from 0 to 1. */
function friend(who: keyof typeof friends, { mood, tilt = 0, lift = 0, paw = 0 }: Pose): string {
  const { coat, ears, inner, muzzle } = friends[who];
  const [light, dark] = coat;
  const rim = { color: "#ffffff", toward: [0.5, -0.8] as Point, width: 3 };
  const fill = fade(`0 ${light}, 1 ${dark}`, { from: [60, -80], to: [-50, 100] });
  const shade = {
    color: mix(dark, INK, 0.25),
    opacity: 0.5,
    from: [-80, 60] as Point,
    to: [10, 0] as Point,
    stops: "0 0.8, 0.6 0.2, 1 0",
  };
  const arm = (side: number, raised: number) =>
    sheet({
      path: place("M-15 -4C-18 20 -14 42 0 44C14 42 18 20 15 -4Z", [side * (44 + 8 * raised), 74 + 4 * raised], {
        turn: side * (12 - 140 * raised),
        scale: 1 + 0.4 * raised,
      }),
      fill,
      rim,
    });
  const head = `${sheet({ path: ears, fill, rim })}<path d="${inner}" fill="#ee9a86" opacity=".75"/>
    ${sheet({ path: "M0 -70C52 -70 84 -38 84 2C84 42 48 60 0 60C-48 60 -84 42 -84 2C-84 -38 -52 -70 0 -70Z", fill, rim, shades: [shade] })}
    <ellipse cx="0" cy="27" rx="${who === "bear" ? 31 : 25}" ry="${who === "bear" ? 24 : 17}" fill="${muzzle}" opacity="${who === "bear" ? 1 : 0.75}"/>
    <ellipse cx="-54" cy="24" rx="14" ry="9" fill="#f0765a" opacity="${mood === "shy" ? 0.75 : 0.42}"/><ellipse cx="54" cy="24" rx="14" ry="9" fill="#f0765a" opacity="${mood === "shy" ? 0.75 : 0.42}"/>
    ${eyes(mood)}<path d="M-7 13C-4 10 4 10 7 13C5 20 -5 20 -7 13Z" fill="${who === "bear" ? INK : "#d9705c"}"/>${mouth(mood)}`;
  const body = sheet({ path: "M-42 48C-58 70 -60 112 -50 126L50 126C60 112 58 70 42 48Z", fill, shades: [shade], rim });
  const scarf = sheet({
    path: "M-46 52C-20 66 20 66 46 52C50 62 48 72 44 76C20 86 -20 86 -44 76C-48 72 -50 62 -46 52Z",
    fill: fade("0 #f08a6b, 1 #b8412f", { from: [40, 50], to: [-40, 84] }),
    rim,
  });
  // The rabbit is drawn smaller and lower, to leave room for its ears.
  const where = who === "rabbit" ? `translate(120 ${136 - lift}) scale(.84)` : `translate(120 ${112 - lift})`;
  return `<g transform="${where}">${body}${scarf}${arm(-1, 0)}${paw ? "" : arm(1, 0)}<g transform="rotate(${tilt})">${head}</g>${paw ? arm(1, paw) : ""}</g>`;
}

const heart = (at: Point, scale: number, opacity = 1) =>
  `<g opacity="${opacity.toFixed(2)}">${sheet({
    path: place("M0 26C-30 4 -34 -14 -22 -24C-12 -31 -3 -25 0 -14C3 -25 12 -31 22 -24C34 -14 30 4 0 26Z", at, {
      scale,
    }),
    fill: fade("0 #ff9c7e, 1 #c64430", { from: [at[0] + 16, at[1] - 26], to: [at[0] - 16, at[1] + 24] }),
    rim: { color: "#ffe2d6", toward: [0.4, -0.8], width: 2.6 },
  })}</g>`;
const written = (text: string, [x, y]: Point, size: number, color: string, turn = 0, opacity = 1) =>
  `<text x="${x}" y="${y}" transform="rotate(${turn} ${x} ${y})" font-family="DejaVu Sans" font-weight="700" font-size="${size}" fill="${color}" text-anchor="middle" opacity="${opacity.toFixed(2)}">${text}</text>`;

/** Cut out with a white edge, as from a sheet of stickers. */
const cutOut = (svg: string) =>
  `<filter id="edge" x="-10%" y="-10%" width="120%" height="120%"><feMorphology in="SourceAlpha" operator="dilate" radius="5"/><feGaussianBlur stdDeviation="1.2"/><feComponentTransfer result="wide"><feFuncA type="linear" slope="3" intercept="-.8"/></feComponentTransfer><feFlood flood-color="#ffffff"/><feComposite in2="wide" operator="in"/><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter><g filter="url(#edge)"><g transform="translate(120 122) scale(.9) translate(-120 -122)">${svg}</g></g>`;

const still = (svg: string) => (): Picture => ({ width: SIDE, height: SIDE, format: "png", svg: cutOut(svg) });
/** `draw` gets the moment, from 0 to 1; the end leads into the beginning. */
const moving =
  (draw: (moment: number) => string, frames = 8, delay = 110) =>
  (): Moving => ({
    width: SIDE,
    height: SIDE,
    format: "png",
    frames: Array.from({ length: frames }, (_, i) => () => cutOut(draw(i / frames))),
    delay,
  });
const swing = (moment: number) => Math.sin(moment * 2 * Math.PI);

const cup = `${sheet({ path: place("M-34 -26L34 -26C34 8 20 26 0 26C-20 26 -34 8 -34 -26Z", [184, 204]), fill: fade("0 #f39a7c, 1 #b8432f", { from: [210, 180], to: [160, 228] }), rim: { color: "#ffe2d6", toward: [0.4, -0.8], width: 3 } })}`;
const drop = (at: Point, scale = 1) =>
  `<path d="${place("M0 -14C7 -4 9 1 9 6C9 12 5 15 0 15C-5 15 -9 12 -9 6C-9 1 -7 -4 0 -14Z", at, { scale })}" fill="#7fb6dc"/>`;

export const stickers: Record<string, () => Picture | Moving> = {
  "cat-hello": moving((at) => friend("cat", { mood: "smile", tilt: 3 * swing(at), paw: 0.84 + 0.13 * swing(at * 2) })),
  "cat-love": moving((at) => friend("cat", { mood: "love", tilt: 2 }) + heart([198, 62], 0.85 + 0.14 * swing(at))),
  "cat-sleepy": moving(
    (at) =>
      friend("cat", { mood: "sleep", tilt: -5, lift: 1.6 * swing(at) }) +
      [0, 1, 2]
        .map((i) =>
          written("z", [188 + i * 15 + at * 5, 70 - i * 20 - at * 8], 18 + i * 6, "#6f86b5", -8, 1 - i * 0.12),
        )
        .join(""),
  ),
  "cat-grumpy": still(
    friend("cat", { mood: "grumpy", tilt: -3 }) +
      `<path d="M186 44l10 8M200 34l2 13M214 46l-9 8M186 66l12 -3M204 76l-2 -12" stroke="${CORAL}" stroke-width="6" stroke-linecap="round"/>`,
  ),
  "rabbit-cry": moving(
    (at) =>
      friend("rabbit", { mood: "cry" }) +
      drop([78, 140 + at * 42], 0.9 + 0.3 * at) +
      drop([162, 140 + ((at + 0.5) % 1) * 42], 1),
  ),
  "rabbit-yay": moving(
    (at) =>
      friend("rabbit", { mood: "laugh", lift: 11 * Math.abs(swing(at / 2)), paw: 0.9 }) +
      Array.from({ length: 9 }, (_, i) => {
        const fall = (at + i * 0.37) % 1;
        return `<rect x="${20 + ((i * 53) % 200)}" y="${14 + fall * 74}" width="9" height="13" rx="2" transform="rotate(${i * 40 + fall * 180} ${24 + ((i * 53) % 200)} ${20 + fall * 74})" fill="${["#e8694c", "#f3c063", "#7fae8a", "#8f9fd0"][i % 4]}" opacity="${Math.sin(Math.PI * fall).toFixed(2)}"/>`;
      }).join(""),
  ),
  "rabbit-shy": still(friend("rabbit", { mood: "shy", tilt: 7 }) + heart([196, 96], 0.5)),
  "rabbit-tea": still(
    friend("rabbit", { mood: "smile" }) +
      cup +
      `<path d="${ribbon("176 168, 170 156, 178 146, 172 132", (p) => 7 * Math.sin(Math.PI * p))}${ribbon("194 168, 188 156, 196 146, 190 132", (p) => 7 * Math.sin(Math.PI * p))}" fill="#cfc3d6"/>`,
  ),
  "bear-hug": still(friend("bear", { mood: "laugh", tilt: -3 }) + heart([120, 190], 1.2)),
  "bear-ok": still(
    friend("bear", { mood: "smile", paw: 0.95 }) +
      `<circle cx="204" cy="52" r="25" fill="#5f9a78"/><path d="M192 53l9 9l16 -19" stroke="#ffffff" stroke-width="8" stroke-linecap="round" stroke-linejoin="round" fill="none"/>`,
  ),
  "bear-wonder": still(friend("bear", { mood: "wonder", tilt: 8 }) + written("?", [204, 78], 58, CORAL, 12)),
  "bear-night": still(
    `${friend("bear", { mood: "sleep", tilt: 4 })}${sheet({ path: "M36 176C70 160 170 160 204 176L214 236L26 236Z", fill: fade("0 #8fa3d0, 1 #4f6296", { from: [200, 160], to: [60, 236] }), rim: { color: "#e6ecfa", toward: [0.3, -0.9], width: 3 } })}
    ${sheet({ path: place("M16 -58C-22 -58 -52 -30 -52 6C-52 40 -24 64 10 64C30 64 46 56 56 42C24 48 -4 28 -4 -6C-4 -28 6 -46 24 -57C22 -58 19 -58 16 -58Z", [202, 50], { scale: 0.5 }), fill: "#f6cf86" })}`,
  ),
};
