import { encodePng, type Color } from "../../pictures";

const colorOf = (hex: string): Color =>
  [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as unknown as Color;

/** The colour around the cat becomes transparent, so that the picture fits light and dark pages. */
const CLEAR: Color = [255, 255, 255];

/** A cat that looks out from the right, in the accent of a palette. */
export function paintCat(width: number, height: number, { accent }: Record<string, string>): Buffer {
  const fur = colorOf(accent!);
  const shape = width / height;
  const paint = (across: number, y: number) => {
    const x = (across - 0.76) * shape;
    const isInside = (cx: number, cy: number, rx: number, ry: number) =>
      ((x - cx) / rx) ** 2 + ((y - cy) / ry) ** 2 < 1;
    const side = Math.abs(x);
    const isEar = y > 0.3 && y < 0.62 && Math.abs(side - 0.2) < (y - 0.3) * 0.42;
    const isEye = isInside(-0.12, 0.68, 0.035, 0.05) || isInside(0.12, 0.68, 0.035, 0.05);
    const isNose = isInside(0, 0.79, 0.025, 0.018);
    const isWhisker = side > 0.17 && side < 0.42 && Math.abs(y - 0.8 - (side - 0.17) * 0.12) < 0.006;
    const isCat = (isEar || isInside(0, 0.75, 0.31, 0.24)) && !(isEye || isNose || isWhisker);
    return isCat ? fur : CLEAR;
  };
  return encodePng(width, height, paint, CLEAR);
}
