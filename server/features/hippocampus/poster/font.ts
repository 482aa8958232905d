/*
 * Reads letter outlines straight from the bytes of a TrueType file. A letter's code leads through
 * the cmap table to a glyph number, which leads through loca to the outline in glyf. The outline's
 * knots are then flattened into short straight lines and scaled to fractions of the font size.
 * Finished glyphs are kept by number, so each is worked out once per font. All numbers in the file
 * are big-endian.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";

export type Point = [x: number, y: number];

/** A letter as closed contours, in fractions of the font size; y grows downwards from the baseline. */
export interface Glyph {
  /**
   * How far the next letter moves on, which can differ from the width of the visible shape.
   */
  width: number;
  contours: Point[][];
}

interface Knot {
  x: number;
  y: number;
  /**
   * A knot off the curve only pulls the curve towards itself; the line doesn't pass through it.
   */
  isOnCurve: boolean;
}

const CURVE_STEPS = 5;

/** The letters of a TrueType file. */
export class Font {
  private tables = new Map<string, number>();
  private known = new Map<number, Glyph>();
  private unitsPerEm: number;

  constructor(private file: Buffer) {
    // The table list follows a header of 12 bytes. Each entry has 16 bytes: the name in the first
    // four, and the table's place in the file from the ninth.
    for (let entry = 0; entry < file.readUInt16BE(4); entry++) {
      const at = 12 + entry * 16;
      this.tables.set(file.toString("latin1", at, at + 4), file.readUInt32BE(at + 8));
    }
    this.unitsPerEm = file.readUInt16BE(this.table("head") + 18);
  }

  static fromProject = (path: string) => new Font(readFileSync(join(__dirname, "../../../..", path)));

  /** Nothing for a letter that the font doesn't have. */
  glyph(letter: string): Glyph | undefined {
    const index = this.indexOf(letter.codePointAt(0)!);
    // Glyph 0 is the font's sign for a missing letter.
    if (index === 0) return undefined;
    if (!this.known.has(index)) {
      // Fonts count y upwards, so the sign is turned. This mirrors every contour alike, so holes
      // still run opposite to their outer contours.
      const scale = ([x, y]: Point): Point => [x / this.unitsPerEm, -y / this.unitsPerEm];
      const contours = this.knots(index).map((contour) => flatten(contour).map(scale));
      this.known.set(index, { width: this.widthOf(index) / this.unitsPerEm, contours });
    }
    return this.known.get(index);
  }

  private table(name: string): number {
    const at = this.tables.get(name);
    if (at === undefined) throw new Error(`The font has no table ${name}`);
    return at;
  }

  private widthOf(index: number): number {
    // The table may list fewer widths than there are glyphs; all later glyphs share the last
    // width. Each entry has 4 bytes, of which the first two are the width.
    const last = this.file.readUInt16BE(this.table("hhea") + 34) - 1;
    return this.file.readUInt16BE(this.table("hmtx") + Math.min(index, last) * 4);
  }

  /** Finds a letter's glyph in the font's ranges, which tell how far glyph numbers lie from the letters' codes. */
  private indexOf(code: number): number {
    const { file } = this;
    const cmap = this.table("cmap");
    // Takes the first character map listed and reads it as format 4, which covers codes up to
    // 0xFFFF.
    const ranges = cmap + file.readUInt32BE(cmap + 8);
    // This is the length in bytes of each of the parallel lists, with two bytes per range, hence
    // the steps of 2. The lists of ends, starts, deltas and offsets follow one another, with two
    // spare bytes after the ends.
    const size = file.readUInt16BE(ranges + 6);
    for (let range = 0; range < size; range += 2) {
      // The ranges are sorted by their ends, so the first one that doesn't end before the code is
      // the only one that can hold it.
      if (code > file.readUInt16BE(ranges + 14 + range)) continue;
      const startAt = ranges + 16 + size + range;
      const start = file.readUInt16BE(startAt);
      if (code < start) return 0;
      const delta = file.readUInt16BE(startAt + size);
      const listed = file.readUInt16BE(startAt + 2 * size);
      // The offset counts from the place where it is itself stored, which is why that position is
      // added again. With an offset of 0, the code itself is the starting number.
      const index = listed ? file.readUInt16BE(startAt + 2 * size + listed + (code - start) * 2) : code;
      // The remainder lets a delta act as a negative number: code 65 with delta 65500 gives 65565
      // % 65536 = 29. A listed 0 stays 0, so the letter counts as missing.
      return index && (index + delta) % 0x10000;
    }
    return 0;
  }

  private knots(index: number): Knot[][] {
    const { file } = this;
    const isLong = file.readUInt16BE(this.table("head") + 50) === 1;
    const offset = (place: number) =>
      isLong
        ? file.readUInt32BE(this.table("loca") + place * 4)
        : file.readUInt16BE(this.table("loca") + place * 2) * 2;
    // A glyph without an outline, such as a space, has the same start as the next one. Reading on
    // would take the next glyph's data for its own.
    if (offset(index) === offset(index + 1)) return [];
    const at = this.table("glyf") + offset(index);
    const contours = file.readInt16BE(at);
    // A negative count marks a glyph made of parts. The 10 bytes skipped are the count and the
    // four bounds of the glyph.
    return contours < 0 ? this.parts(at + 10) : this.outline(at + 10, contours);
  }

  /** A letter made of others: é is e with an accent. */
  private parts(at: number): Knot[][] {
    const { file } = this;
    const flags = file.readUInt16BE(at);
    const hasWords = flags & 1;
    const [x, y] = hasWords
      ? [file.readInt16BE(at + 4), file.readInt16BE(at + 6)]
      : [file.readInt8(at + 4), file.readInt8(at + 5)];
    const part = this.knots(file.readUInt16BE(at + 2)).map((contour) =>
      contour.map((knot) => ({ ...knot, x: knot.x + x, y: knot.y + y })),
    );
    const scaleSize = flags & 8 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0;
    // This flag tells that another part follows. Flags and glyph number take 4 bytes, and the
    // shift takes 4 as words or 2 as bytes, which makes 8 or 6.
    return flags & 0x20 ? [...part, ...this.parts(at + (hasWords ? 8 : 6) + scaleSize)] : part;
  }

  private outline(start: number, count: number): Knot[][] {
    const { file } = this;
    // The file names the last knot of each contour; adding 1 gives the end that slice expects and,
    // for the last contour, the number of all knots.
    const ends = Array.from({ length: count }, (_, place) => file.readUInt16BE(start + place * 2) + 1);
    const total = ends.at(-1) ?? 0;
    let at = start + count * 2;
    // Skips the hinting instructions, whose length stands in front of them.
    at += 2 + file.readUInt16BE(at);
    const flags: number[] = [];
    while (flags.length < total) {
      const flag = file.readUInt8(at++);
      // With this bit, the next byte tells how many more times the flag applies, so a 3 means four
      // knots in all.
      const times = flag & 8 ? file.readUInt8(at++) + 1 : 1;
      for (let time = 0; time < times; time++) flags.push(flag);
    }
    /** Each coordinate is stored as its distance from the one before. */
    const places = (short: number, same: number) => {
      let place = 0;
      return flags.map((flag) => {
        // A short distance is one byte without a sign, and the second bit says whether it is
        // positive. Without the short bit, the second bit means that the coordinate hasn't changed
        // and no bytes are stored.
        if (flag & short) place += flag & same ? file.readUInt8(at++) : -file.readUInt8(at++);
        else if (!(flag & same)) {
          place += file.readInt16BE(at);
          at += 2;
        }
        return place;
      });
    };
    // Both calls move the same reading position, and the file holds all x distances before the y
    // distances, so x must be read first.
    const xs = places(2, 16);
    const ys = places(4, 32);
    const knots = flags.map((flag, place): Knot => ({ x: xs[place]!, y: ys[place]!, isOnCurve: (flag & 1) === 1 }));
    return ends.map((end, contour) => knots.slice(ends[contour - 1] ?? 0, end));
  }
}

/** Between two neighbouring knots off the curve, the curve passes through the point halfway. */
function flatten(knots: Knot[]): Point[] {
  const between = (one: Knot, other: Knot): Knot => ({
    x: (one.x + other.x) / 2,
    y: (one.y + other.y) / 2,
    isOnCurve: true,
  });
  // Knots on the curve become points as they are; each knot off the curve becomes one quadratic
  // curve between its neighbours. Both ends wrap around, since contours are closed.
  return knots.flatMap((knot, place): Point[] => {
    if (knot.isOnCurve) return [[knot.x, knot.y]];
    const [before, after] = [knots.at(place - 1)!, knots[(place + 1) % knots.length]!];
    const from = before.isOnCurve ? before : between(before, knot);
    const to = after.isOnCurve ? after : between(knot, after);
    return Array.from({ length: CURVE_STEPS }, (_, step): Point => {
      // Runs from 0.2 to 1. The curve's start is left out because the knot or curve before has
      // already added it.
      const t = (step + 1) / CURVE_STEPS;
      const along = (axis: "x" | "y") => (1 - t) ** 2 * from[axis] + 2 * t * (1 - t) * knot[axis] + t ** 2 * to[axis];
      return [along("x"), along("y")];
    });
  });
}
