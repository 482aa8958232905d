import { unzipSync } from "fflate";

/** The JavaScript engine can't hold a longer text. */
const LARGEST_FILE = 512 * 1024 * 1024;

export const isZip = (bytes: Uint8Array) => bytes[0] === 0x50 && bytes[1] === 0x4b;

export interface PackedFile {
  name: string;
  /** Nothing when it is damaged. */
  unpack(): Uint8Array | undefined;
}

/** The files of an archive. Each is unpacked only when it is needed, so a damaged file doesn't affect the others. */
export function filesIn(archive: Uint8Array): PackedFile[] {
  const names: string[] = [];
  try {
    unzipSync(archive, {
      filter: ({ name, originalSize }) => {
        if (originalSize <= LARGEST_FILE) names.push(name);
        return false;
      },
    });
  } catch {
    // What was listed before the damage can still be read.
  }
  return names.map((name) => ({
    name,
    unpack() {
      try {
        return unzipSync(archive, { filter: (file) => file.name === name })[name];
      } catch {
        return undefined;
      }
    },
  }));
}

/** Whether a decoded text has at least `times` as many intact letters beyond ASCII as damaged ones. */
function isMostlySound(text: string, times: number): boolean {
  const letters = text.replace(/[\0-\x7f]+/g, "");
  const sound = letters.replaceAll("\ufffd", "").length;
  return sound >= (letters.length - sound) * times;
}

/**
 * Decodes a text file, which doesn't name its encoding. Programs on Windows write Chinese as GB18030, or as UTF-16,
 * which they call "Unicode".
 */
export function textIn(bytes: Uint8Array): string {
  const zeros = [0, 0];
  bytes.subarray(0, 2000).forEach((byte, place) => byte === 0 && zeros[place % 2]!++);
  const marked = (first: number, second: number) => bytes[0] === first && bytes[1] === second;
  if (marked(0xff, 0xfe) || zeros[1]! > zeros[0]!) return new TextDecoder("utf-16le").decode(bytes);
  if (marked(0xfe, 0xff) || zeros[0]! > zeros[1]!) return new TextDecoder("utf-16be").decode(bytes);
  try {
    return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  } catch {
    const read = new TextDecoder().decode(bytes);
    if (isMostlySound(read, 1)) return read;
  }
  const chinese = new TextDecoder("gb18030").decode(bytes);
  return isMostlySound(chinese, 10) ? chinese : new TextDecoder("windows-1252").decode(bytes);
}
