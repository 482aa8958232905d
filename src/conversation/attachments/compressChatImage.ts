import type { ChatAttachmentDraft, CompressedImageUpload } from "@/data/drafts/attachmentDraft";
import { randomUUID } from "@/platform/crypto";
import { editImage } from "@/platform/images";
import { logImagePerf, startTimer, type FileHandle } from "@/ui/pickers";

export const IMAGE_COMPRESSION_FAILED = "image_compression_failed";

const SMALL_IMAGE_BYTES = 256 * 1024;
const WANTED_BYTES = 1024 * 1024;
const MAX_ATTEMPTS = 3;
const JPEG = { mimeType: "image/jpeg", quality: 0.9 } as const;
/** Others would lose what they were chosen for: a GIF its movement. */
const compressible = ["image/jpeg", "image/png", "image/heic", "image/heif"];

const smaller = (side: number) => Math.max(1, Math.round((side * 2) / 3));
const bytesInBase64 = (content: string) => (content.length / 4) * 3 - (/=*$/.exec(content)?.[0].length ?? 0);

/** The JPEG that the server gets in place of a large image; nothing when the image goes out as it is. */
export async function compressChatImage(
  { name, uri, mimeType, size }: FileHandle,
  diagnosticId: string,
): Promise<CompressedImageUpload | undefined> {
  const log = (stage: string, details: object) => logImagePerf(stage, { diagnosticId, ...details });
  log("compression_started", { bytes: size, mimeType });
  const isSmall = size <= SMALL_IMAGE_BYTES;
  if (isSmall || !compressible.includes(mimeType)) {
    log("compression_skipped", { reason: isSmall ? "small_image" : "format" });
    return undefined;
  }

  const sinceStart = startTimer();
  let sinceStep = startTimer();
  let best = { content: "", size };
  try {
    await editImage(uri, async (image) => {
      for (let attempt = 1; attempt <= MAX_ATTEMPTS; attempt++) {
        if (attempt > 1) await image.resize({ width: smaller(image.width), height: smaller(image.height) });
        const { width, height } = image;
        log(attempt === 1 ? "bitmap_decoded" : "bitmap_resized", { attempt, elapsedMs: sinceStep(), width, height });

        sinceStep = startTimer();
        const content = await image.encode(JPEG);
        const bytes = bytesInBase64(content);
        log("jpeg_encoded", { attempt, quality: JPEG.quality, elapsedMs: sinceStep(), bytes });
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
  return { fileName: `${name.replace(/\.[^.]*$/, "")}.jpg`, mimeType: JPEG.mimeType, ...best };
}

export function draftFile(file: FileHandle, clientAttachmentId = randomUUID()): ChatAttachmentDraft {
  const { name: fileName, mimeType, size, uri } = file;
  return { clientAttachmentId, fileName, mimeType, size, uri, content: "" };
}

/** The draft of a picked image, with the smaller copy that a large one is sent as. */
export async function draftImage(image: FileHandle, clientAttachmentId = randomUUID()): Promise<ChatAttachmentDraft> {
  const upload = await compressChatImage(image, clientAttachmentId);
  return { ...draftFile(image, clientAttachmentId), ...(upload && { upload }) };
}
