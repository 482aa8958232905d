import { Zip, ZipDeflate } from "fflate";
import { breathe } from "@/platform/clock";
import type { FileHandle } from "@/platform/files.types";

const COMPRESSION = { level: 6 } as const;
/** Compresses this much at once. Between two pieces the app can redraw and react to touches. */
const PIECE_BYTES = 64 * 1024;

/** Writes a ZIP archive entry by entry: no more than one piece of it is ever held in memory. */
export function createZipWriter(file: FileHandle) {
  let size = 0;
  let failure: Error | null = null;
  const waiting: Uint8Array[] = [];
  const zip = new Zip((error, piece) => {
    failure ??= error;
    if (piece) waiting.push(piece);
  });
  const write = async () => {
    if (failure) throw failure;
    for (const piece of waiting.splice(0)) {
      await file.write(size, piece);
      size += piece.length;
    }
  };
  return {
    async add(name: string, content: Uint8Array): Promise<void> {
      const entry = new ZipDeflate(name, COMPRESSION);
      zip.add(entry);
      for (let start = 0, last = false; !last; start += PIECE_BYTES) {
        last = start + PIECE_BYTES >= content.length;
        entry.push(content.subarray(start, start + PIECE_BYTES), last);
        await write();
        await breathe();
      }
    },
    async finish(): Promise<void> {
      zip.end();
      await write();
    },
  };
}
