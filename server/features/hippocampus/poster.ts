/*
 * Draws a personality type as a picture without any font or image file. For each point, given as
 * fractions of the width and height, it works out which shape lies there and returns that colour.
 * The first match wins, so the order of the checks decides what lies on top.
 */
import { encodePng, mix, type Color } from "../../demo/pictures";
import { typeQuestions } from "./questions";

const PAPER: Color = [250, 247, 245];
const DUSK: Color = [232, 222, 238];
const INK: Color = [74, 58, 88];
const WARM: Color = [198, 78, 57];

/** Five dots wide and seven high. */
const letters: Record<string, string[]> = {
  E: ["#####", "#....", "#....", "####.", "#....", "#....", "#####"],
  F: ["#####", "#....", "#....", "####.", "#....", "#....", "#...."],
  I: ["#####", "..#..", "..#..", "..#..", "..#..", "..#..", "#####"],
  J: ["..###", "...#.", "...#.", "...#.", "...#.", "#..#.", ".##.."],
  N: ["#...#", "##..#", "#.#.#", "#..##", "#...#", "#...#", "#...#"],
  P: ["####.", "#...#", "#...#", "####.", "#....", "#....", "#...."],
  S: [".####", "#....", "#....", ".###.", "....#", "....#", "####."],
  T: ["#####", "..#..", "..#..", "..#..", "..#..", "..#..", "..#.."],
};

/**
 * A letter takes six columns, five for dots and one as a gap: column 5 finds no character and
 * stays empty, column 6 begins the second letter. The two step sizes give nearly square dots,
 * 0.031 * 600 and 0.0233 * 800 both being about 18.6 pixels.
 */
function isLetter(typeCode: string, x: number, y: number): boolean {
  const column = Math.floor((x - 0.14) / 0.031);
  const row = Math.floor((y - 0.42) / 0.0233);
  return column >= 0 && row >= 0 && letters[typeCode[Math.floor(column / 6)] ?? ""]?.[row]?.[column % 6] === "#";
}

/** A personality as a picture: twelve turning rings, the type, and where it stands between each two preferences. */
export function drawPoster(typeCode: string, scores: readonly number[]): Buffer {
  const markers = scores.map((score, pair) => {
    const isRight = typeCode[pair] === typeQuestions[pair]?.letters[1];
    // Moves the marker towards the winning side. A score of 9 gives 0.5, the middle; 12 for the
    // right letter gives 0.16 + 0.68 * 12 / 18, about 0.61, and for the left letter about 0.39.
    return 0.16 + 0.68 * ((isRight ? score : 18 - score) / 18);
  });
  return encodePng(600, 800, (x, y) => {
    const paper = mix(PAPER, DUSK, y);
    // The picture is 4/3 as high as it is wide; without this factor circles would come out as
    // upright ovals.
    const [dx, dy] = [x - 0.5, ((y - 0.22) * 4) / 3];
    if (Math.hypot(dx, dy) < 0.012) return WARM;
    for (let ring = 0; ring < 12; ring++) {
      // Steps of 15 degrees. Twelve cover half a turn, after which an ellipse would repeat itself.
      const angle = (ring * Math.PI) / 12;
      const across = (dx * Math.cos(angle) + dy * Math.sin(angle)) / 0.1;
      const along = (dy * Math.cos(angle) - dx * Math.sin(angle)) / 0.2;
      if (Math.abs(Math.hypot(across, along) - 1) < 0.012) return mix(paper, INK, 0.45);
    }
    if (isLetter(typeCode, x, y)) return INK;
    for (const [pair, marker] of markers.entries()) {
      const line = 0.68 + pair * 0.065;
      // The marker is checked before its line, so that the line doesn't run across it.
      if (Math.hypot(x - marker, ((y - line) * 4) / 3) < 0.014) return WARM;
      if (x > 0.16 && x < 0.84 && Math.abs(y - line) < 0.0015) return mix(paper, INK, 0.35);
    }
    return paper;
  });
}
