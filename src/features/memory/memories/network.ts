interface Cell {
  x: number;
  y: number;
  radius: number;
  opacity: number;
}

interface Fibre {
  path: string;
  opacity: number;
}

const SEED = 483;
const CELLS = 190;
const REACH = 40;
const MOST_FIBRES = 4;

/** Random numbers from a fixed seed, so that the figure looks the same on every device and every visit. */
function createDraw(): () => number {
  let state = SEED;
  return () => {
    state = (state * 16807) % 2147483647;
    return (state - 1) / 2147483646;
  };
}

export function createCloud(): { cells: Cell[]; fibres: Fibre[] } {
  const draw = createDraw();
  const cells = Array.from({ length: CELLS }, (_, index): Cell => {
    const angle = draw() * 2 * Math.PI;
    const spread = Math.sqrt(draw());
    const radius = draw() * 1.8 + 0.7;
    const opacity = 0.25 + draw() * 0.45;
    const side = index % 2 === 0 ? 55 : -55;
    const x = 300 + side + Math.cos(angle) * 92 * spread;
    const y = 145 + Math.sin(angle) * 101 * spread + Math.cos(3 * angle) * 7;
    return { x, y, radius, opacity };
  });
  const fibres = cells.flatMap((from, index) => {
    const started: Fibre[] = [];
    for (const to of cells.slice(index + 1)) {
      if (started.length === MOST_FIBRES) break;
      const distance = Math.hypot(to.x - from.x, to.y - from.y);
      if (distance >= REACH) continue;
      const bend = `${(from.x + to.x) / 2 + 5} ${(from.y + to.y) / 2 - 5}`;
      const path = `M${from.x} ${from.y}Q${bend} ${to.x} ${to.y}`;
      started.push({ path, opacity: 0.09 + (1 - distance / REACH) * 0.16 });
    }
    return started;
  });
  return { cells, fibres };
}

export const SPACE = { x: 90, y: 5, width: 430, height: 285 };

export function figureSize(height: number, windowWidth: number, fontScale: number) {
  const usable = Math.max(60, height - 24 * Math.min(fontScale || 1, 1.5));
  const width = Math.min(420, windowWidth - 32, (usable * SPACE.width) / SPACE.height);
  return { width, height: (width * SPACE.height) / SPACE.width };
}

export const LABEL = { width: 84, height: 48 };

const anchors = [
  [0.23, 0.34],
  [0.77, 0.47],
  [0.42, 0.72],
] as const;

export function labelPlace(index: number, figure: { width: number; height: number }) {
  const [x, y] = anchors[index]!;
  return {
    left: Math.min(Math.max(0, figure.width * x - LABEL.width / 2), figure.width - LABEL.width),
    top: Math.min(Math.max(0, figure.height * y - 15), figure.height - LABEL.height),
  };
}

/** The first phrase of a text. */
export const firstPhrase = (text: string): string =>
  text
    .trim()
    .split(/[\r\n!,.;?。！，；？]/u)[0]!
    .trim();
