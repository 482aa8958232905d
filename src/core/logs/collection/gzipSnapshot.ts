import { Gzip } from "fflate";

const COLLECTION_CHUNK_BYTES = 65_536;
export const COLLECTION_ARCHIVE_MAX_BYTES = 101_000_000;

export interface Archive {
  size: number;
  /** Of the archive as it is uploaded, not of the log in it. */
  crc32: string;
}

interface Snapshot {
  size: number;
  /** Gives exactly `count` bytes. */
  read(count: number): Promise<Uint8Array>;
  write(bytes: Uint8Array): Promise<void>;
  /** Settles when the next step may run. */
  wait(): Promise<void>;
}

const CRC_TABLE = Uint32Array.from({ length: 256 }, (_, byte) => {
  let value = byte;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value;
});

function createCRC32() {
  let value = 0xffffffff;
  return {
    update(bytes: Uint8Array): void {
      for (const byte of bytes) value = CRC_TABLE[(value ^ byte) & 0xff]! ^ (value >>> 8);
    },
    hex: () => ((value ^ 0xffffffff) >>> 0).toString(16).padStart(8, "0"),
  };
}

/** Compresses a log in small steps and writes each piece at once: the log may be too large for the memory. */
export async function gzipSnapshot({ size, read, write, wait }: Snapshot): Promise<Archive> {
  const crc = createCRC32();
  let archiveSize = 0;
  let pieces: Uint8Array[] = [];
  const gzip = new Gzip({ level: 1, mtime: 0 }, (piece) => pieces.push(piece));

  async function push(bytes: Uint8Array, isLast: boolean): Promise<void> {
    gzip.push(bytes, isLast);
    const written = pieces;
    pieces = [];
    for (const piece of written) {
      archiveSize += piece.length;
      if (archiveSize > COLLECTION_ARCHIVE_MAX_BYTES) throw new Error("size_exceeded");
      await write(piece);
      crc.update(piece);
    }
  }

  let left = size;
  do {
    await wait();
    const count = Math.min(COLLECTION_CHUNK_BYTES, left);
    const bytes = count > 0 ? await read(count) : new Uint8Array();
    if (bytes.length !== count) throw new Error("read_failed");
    left -= count;
    await push(bytes, left === 0);
  } while (left > 0);
  return { size: archiveSize, crc32: crc.hex() };
}
