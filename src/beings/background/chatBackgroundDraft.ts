import { files } from "@/platform/files";
import { editImage } from "@/platform/images";
import type { ChatBackgroundDraft } from "@/session/account/imageEdits";

const LONGEST_SIDE = 2048;
const ENCODING = { mimeType: "image/jpeg", quality: 0.85 } as const;

type Look = Pick<ChatBackgroundDraft, "focalX" | "focalY" | "zoom" | "surfaceTransparency">;

/** The image as it is uploaded: whole, so that it can be placed anew later, and no larger than a screen needs. */
export async function createChatBackgroundDraft(source: string, look: Look): Promise<ChatBackgroundDraft> {
  const saved = await editImage(source, async (image) => {
    const { width, height } = image;
    if (Math.max(width, height) > LONGEST_SIDE) {
      await image.resize(width >= height ? { width: LONGEST_SIDE } : { height: LONGEST_SIDE });
    }
    const uri = await image.save(ENCODING);
    return { uri, width: image.width, height: image.height };
  });
  return { ...saved, ...look, mimeType: ENCODING.mimeType, content: await files.readBytes(saved.uri) };
}
