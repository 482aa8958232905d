import { crc32, deflateSync } from "node:zlib";

export type Color = [red: number, green: number, blue: number];

/** An evening over hills, in the given colours: the sky's top and bottom, the sun, the hills. */
export function drawLandscape(width: number, height: number, [top, bottom, sun, hills]: [Color, Color, Color, Color]) {
  return encodePng(width, height, (x, y) => {
    for (const [layer, base] of [0.92, 0.78, 0.66].entries()) {
      const ridge = base + 0.05 * Math.sin(x * (5 + layer * 2) + layer * 2) + 0.02 * Math.sin(x * 17 + layer);
      if (y > ridge) return mix(hills, bottom, layer * 0.3);
    }
    const distance = Math.hypot((x - 0.64) * (width / height), y - 0.4);
    if (distance < 0.15) return sun;
    return mix(mix(top, bottom, y / 0.7), sun, Math.max(0, 0.35 - distance));
  });
}

export const mix = (one: Color, other: Color, share: number) =>
  one.map((value, channel) => value + (other[channel]! - value) * Math.min(1, share)) as Color;

/** `paint` gives the colour of a point; both coordinates run from 0 to 1. Points in the colour `clear` are transparent. */
export function encodePng(
  width: number,
  height: number,
  paint: (x: number, y: number) => Color,
  clear?: Color,
): Buffer {
  const rows = Buffer.alloc(height * (1 + width * 3));
  let at = 0;
  for (let y = 0; y < height; y += 1) {
    at += 1; // Each row begins with its filter: none.
    for (let x = 0; x < width; x += 1) for (const value of paint(x / width, y / height)) rows[at++] = Math.round(value);
  }
  const header = Buffer.from([0, 0, 0, 0, 0, 0, 0, 0, 8, 2, 0, 0, 0]);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
  const transparency = clear ? [chunk("tRNS", Buffer.from(clear.flatMap((value) => [0, value])))] : [];
  const content = [chunk("IHDR", header), ...transparency, chunk("IDAT", deflateSync(rows)), chunk("IEND")];
  return Buffer.concat([signature, ...content]);
}

function chunk(type: string, data = Buffer.alloc(0)): Buffer {
  const length = Buffer.alloc(4);
  const body = Buffer.concat([Buffer.from(type), data]);
  const checksum = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  checksum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, checksum]);
}
