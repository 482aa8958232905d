import { encodePng, type Color } from "../../demo/pictures";

const colorOf = (hex: string): Color =>
  [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as unknown as Color;

/** A cat that looks over the edge of the picture, in the colours of a palette. */
export function paintCat(width: number, height: number, { surface, soft, accent }: Record<string, string>): Buffer {
  const [sky, wall, fur] = [surface!, soft!, accent!].map(colorOf) as [Color, Color, Color];
  const shape = width / height;
  return encodePng(width, height, (across, y) => {
    const x = (across - 0.76) * shape;
    const isInside = (cx: number, cy: number, rx: number, ry: number) =>
      ((x - cx) / rx) ** 2 + ((y - cy) / ry) ** 2 < 1;
    const side = Math.abs(x);
    const isEar = y > 0.3 && y < 0.62 && Math.abs(side - 0.2) < (y - 0.3) * 0.42;
    const isEye = isInside(-0.12, 0.68, 0.035, 0.05) || isInside(0.12, 0.68, 0.035, 0.05);
    const isNose = isInside(0, 0.79, 0.025, 0.018);
    const isWhisker = side > 0.17 && side < 0.42 && Math.abs(y - 0.8 - (side - 0.17) * 0.12) < 0.006;
    if (isEye || isNose || isWhisker) return sky;
    if (isEar || isInside(0, 0.76, 0.31, 0.25)) return fur;
    const share = Math.min(1, Math.max(0, y));
    return sky.map((value, channel) => value + (wall[channel]! - value) * (1 - share)) as Color;
  });
}
