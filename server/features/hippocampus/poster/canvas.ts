/*
 * Fills outlines on a grid of pixels with smooth edges and turns the result into a PNG. For each
 * row of pixels, a shape is cut by several thin horizontal lines; the parts inside add up to how
 * much of each pixel is covered, and that share decides how strongly the colour is mixed in. Later
 * shapes lie over earlier ones. Coordinates are in pixels, with y growing downwards.
 */
import { encodePng, mix, type Color } from "../../../pictures";
import type { Point } from "./font";

/**
 * More lines make flat edges smoother, but each costs another pass over all edges.
 */
const LINES_PER_ROW = 4;

/** A picture that shapes are filled on, with smooth edges. */
export class Canvas {
  private rows: Color[][];

  constructor(
    readonly width: number,
    readonly height: number,
    paint: (y: number) => Color,
  ) {
    this.rows = Array.from({ length: height }, (_, y) => Array<Color>(width).fill(paint(y / height)));
  }

  /** Fills the area inside the contours. A contour that runs in the opposite direction leaves a hole. */
  fill(contours: Point[][], color: Color): void {
    // The remainder joins the last point to the first, so contours don't need to repeat their
    // starting point.
    const edges = contours.flatMap((contour) =>
      contour.map((from, place) => ({ from, to: contour[(place + 1) % contour.length]! })),
    );
    const ys = contours.flat().map(([, y]) => y);
    // Rows outside the picture are skipped. Without any points the minimum is Infinity and the
    // maximum -Infinity, so the loop never runs.
    const top = Math.max(0, Math.floor(Math.min(...ys)));
    const bottom = Math.min(this.height, Math.ceil(Math.max(...ys)));
    for (let y = top; y < bottom; y++) {
      const covered = new Float32Array(this.width);
      for (let line = 0; line < LINES_PER_ROW; line++) {
        // The lines lie in the middle of their quarters, at y + 0.125, 0.375, 0.625 and 0.875.
        for (const [start, end] of spans(edges, y + (line + 0.5) / LINES_PER_ROW)) cover(covered, start, end);
      }
      const row = this.rows[y]!;
      covered.forEach((share, x) => {
        if (share > 0) row[x] = mix(row[x]!, color, share / LINES_PER_ROW);
      });
    }
  }

  /**
   * Expects each pixel's place as fractions of the width and height. Rounding makes up for
   * products such as 6.9999 that should be 7.
   */
  toPng = (): Buffer =>
    encodePng(this.width, this.height, (x, y) => this.rows[Math.round(y * this.height)]![Math.round(x * this.width)]!);
}

/** The parts of a horizontal line that lie inside the shape. */
function spans(edges: { from: Point; to: Point }[], y: number): [start: number, end: number][] {
  // An edge includes its upper end but not its lower one, so a corner shared by two edges that go
  // on downwards counts once. Horizontal edges never match, which also keeps the division below
  // from dividing by zero.
  const crossings = edges
    .filter(({ from, to }) => from[1] <= y !== to[1] <= y)
    .map(({ from, to }) => ({
      x: from[0] + ((y - from[1]) / (to[1] - from[1])) * (to[0] - from[0]),
      turn: from[1] < to[1] ? 1 : -1,
    }))
    .sort((one, other) => one.x - other.x);
  let [turns, start] = [0, 0];
  // Adds up the directions of the edges passed; a part ends when the sum returns to 0. Crossings
  // at 0, 2, 5 and 9 with turns +1, -1, +1, -1 give 0 to 2 and 5 to 9. With +1, +1, -1, -1 they
  // give one part from 0 to 9, so overlapping shapes merge.
  return crossings.flatMap(({ x, turn }): [number, number][] => {
    if (turns === 0) start = x;
    turns += turn;
    return turns === 0 ? [[start, x]] : [];
  });
}

/**
 * Adds the covered width of each pixel: from 2.25 to 4.5, pixel 2 gets 0.75, pixel 3 gets 1 and
 * pixel 4 gets 0.5.
 */
function cover(row: Float32Array, start: number, end: number): void {
  for (let x = Math.max(0, Math.floor(start)); x < Math.min(row.length, end); x++) {
    row[x]! += Math.min(x + 1, end) - Math.max(x, start);
  }
}

/**
 * A polygon with a corner every 5 degrees, turned by the angle in radians around its centre. With
 * positive sizes it runs in the same direction as a box, so the two join when filled together; one
 * has to be reversed to cut a hole.
 */
export function ellipse(x: number, y: number, [rx, ry]: Point, angle = 0): Point[] {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return Array.from({ length: 72 }, (_, step): Point => {
    const turn = (step * 2 * Math.PI) / 72;
    const [dx, dy] = [Math.cos(turn) * rx, Math.sin(turn) * ry];
    return [x + dx * cos - dy * sin, y + dx * sin + dy * cos];
  });
}

export const box = (x: number, y: number, width: number, height: number): Point[] => [
  [x, y],
  [x + width, y],
  [x + width, y + height],
  [x, y + height],
];
