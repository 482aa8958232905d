import type { ChatAttachmentDraft, CompressedImageUpload } from "@/data/drafts/attachmentDraft";
import { randomUUID } from "@/platform/crypto";
import { editImage } from "@/platform/images";
import { logImagePerf, startTimer, type FileHandle } from "@/ui/pickers";

export const IMAGE_COMPRESSION_FAILED = "image_compression_failed";

const SMALL_IMAGE_BYTES = 256 * 1024;
const WANTED_BYTES = 1024 * 1024;
const MAX_ATTEMPTS = 3;
const QUALITY = 0.9;
/** Half the width of a phone's screen in pixels: long screenshots would be unreadable if they were any narrower. */
const READABLE_SIDE = 540;
/** Compressing other formats would lose something: a GIF, for example, its animation. */
const compressible = ["image/jpeg", "image/png", "image/heic", "image/heif"];

const smaller = (side: number) => Math.max(1, Math.round((side * 2) / 3));
const bytesInBase64 = (content: string) => (content.length / 4) * 3 - (/=*$/.exec(content)?.[0].length ?? 0);

/** Makes the smaller copy that is sent instead of a large image. Returns undefined if the image is sent unchanged. */
export async function compressChatImage(
  { name, uri, mimeType: original, size }: FileHandle,
  diagnosticId: string,
): Promise<CompressedImageUpload | undefined> {
  const log = (stage: string, details: object) => logImagePerf(stage, { diagnosticId, ...details });
  log("compression_started", { bytes: size, mimeType: original });
  const isSmall = size <= SMALL_IMAGE_BYTES;
  if (isSmall || !compressible.includes(original)) {
    log("compression_skipped", { reason: isSmall ? "small_image" : "format" });
    return undefined;
  }

  const mimeType = original === "image/png" ? "image/webp" : "image/jpeg";
  const sinceStart = startTimer();
  let sinceStep = startTimer();
  let best = { content: "", size };
  try {
    await editImage(uri, async (image) => {
      for (let attempt = 1; attempt <= MAX_ATTEMPTS; attempt++) {
        if (attempt > 1) {
          const [width, height] = [smaller(image.width), smaller(image.height)];
          if (Math.min(width, height) < READABLE_SIDE) return;
          await image.resize({ width, height });
        }
        const { width, height } = image;
        log(attempt === 1 ? "bitmap_decoded" : "bitmap_resized", { attempt, elapsedMs: sinceStep(), width, height });

        sinceStep = startTimer();
        const content = await image.encode({ mimeType, quality: QUALITY });
        const bytes = bytesInBase64(content);
        log("jpeg_encoded", { attempt, quality: QUALITY, elapsedMs: sinceStep(), bytes });
        if (bytes < best.size) best = { content, size: bytes };
        if (best.size <= WANTED_BYTES) return;
        sinceStep = startTimer();
      }
    });
  } catch {
    log("compression_failed", { elapsedMs: sinceStart() });
    throw new Error(IMAGE_COMPRESSION_FAILED);
  }
  log("compression_ready", { elapsedMs: sinceStart(), originalBytes: size, uploadBytes: best.size });
  if (!best.content) return undefined;
  const extension = mimeType === "image/webp" ? "webp" : "jpg";
  return { fileName: `${name.replace(/\.[^.]*$/, "")}.${extension}`, mimeType, ...best };
}

export function draftFile(file: FileHandle, clientAttachmentId = randomUUID()): ChatAttachmentDraft {
  const { name: fileName, mimeType, size, uri } = file;
  return { clientAttachmentId, fileName, mimeType, size, uri, content: "" };
}

/** The draft of a picked image. For a large image, the draft includes the smaller copy that is sent. */
export async function draftImage(image: FileHandle, clientAttachmentId = randomUUID()): Promise<ChatAttachmentDraft> {
  const upload = await compressChatImage(image, clientAttachmentId);
  return { ...draftFile(image, clientAttachmentId), ...(upload && { upload }) };
}
