import { mayBeClear } from "@/core/shared/imageTypes";
import { discardImage, editImage, type ImageArea, type ImageEditor } from "@/platform/images";
import type { ImageDraft } from "@/session/account/imageEdits";
import { avatarBackgroundColors } from "@/slots/theme/colors";
import { containScale, type Size } from "../media/placement";
import { readBeingAvatarBytes } from "../pickers";
import {
  resolveAvatarCrop,
  resolveAvatarPlacement,
  resolveStickerCrop,
  type Bounds,
  type CropMode,
  type ImageView,
} from "./cropGeometry";

/** An image whole on a square of one colour. */
export type SquareComposition = {
  uri: string;
  /** In parts of the square's side. */
  placement: ImageArea;
  color: string;
};

/** What the user sees when they confirm. */
export type CropRequest = { mode: CropMode; view: ImageView; bounds: Bounds; color: string };

export const AVATAR_SIDE = 512;
const AVATAR_ENCODING = { mimeType: "image/jpeg", quality: 0.85 } as const;
/** The drawing surface of the composition takes no larger image. */
const FIT_SOURCE_SIDE = 2048;

const read = async (uri: string, mimeType: string): Promise<ImageDraft> => {
  return { uri, mimeType, content: await readBeingAvatarBytes(uri) };
};

function areaOf({ mode, view, bounds }: CropRequest, bitmap: Size): ImageArea {
  return (mode === "free" ? resolveStickerCrop : resolveAvatarCrop)(view, bounds, bitmap);
}

/**
 * Cuts one image as often as the user confirms. The last result is kept, so that confirming again after a failure
 * hands back the very same image.
 */
export function createImageCropper(
  { uri, mimeType }: Pick<ImageDraft, "uri" | "mimeType">,
  compose: (composition: SquareComposition) => Promise<string>,
) {
  let last: { key: string; bitmap?: Size; draft: ImageDraft } | undefined;

  const keyOf = (request: CropRequest, bitmap?: Size) =>
    JSON.stringify([request.mode, bitmap ? areaOf(request, bitmap) : request]);
  // Cropping a GIF would remove its animation.
  const isWholeGif = ({ mode }: CropRequest) => mode === "free" && mimeType === "image/gif";

  const cut = (request: CropRequest) =>
    editImage(uri, async (image) => {
      const bitmap = { width: image.width, height: image.height };
      const area = areaOf(request, bitmap);
      const isSticker = request.mode === "free";
      const isWhole = area.width === bitmap.width && area.height === bitmap.height;
      if (isSticker && isWhole && (mimeType === "image/jpeg" || mimeType === "image/png")) {
        return { bitmap, draft: await read(uri, mimeType) };
      }
      await image.crop(area);
      if (isSticker) {
        const encoding = { mimeType: mayBeClear(mimeType) ? "image/png" : "image/jpeg", quality: 1 } as const;
        return { bitmap, draft: await read(await image.save(encoding), encoding.mimeType) };
      }
      await image.resize({ width: AVATAR_SIDE, height: AVATAR_SIDE });
      if (!mayBeClear(mimeType)) return { bitmap, draft: await saveAvatar(image) };
      const placement = { x: 0, y: 0, width: 1, height: 1 };
      const color = avatarBackgroundColors.white;
      return {
        bitmap,
        draft: await drawOnSquare({ uri: await image.save({ mimeType: "image/png" }), placement, color }),
      };
    });

  const saveAvatar = async (image: ImageEditor) => read(await image.save(AVATAR_ENCODING), AVATAR_ENCODING.mimeType);

  async function drawOnSquare(composition: SquareComposition): Promise<ImageDraft> {
    try {
      const square = await compose(composition);
      const draft = await editImage(square, async (image) => {
        await image.resize({ width: AVATAR_SIDE, height: AVATAR_SIDE });
        return saveAvatar(image);
      });
      await discardImage(square);
      return draft;
    } finally {
      await discardImage(composition.uri);
    }
  }

  async function placeOnSquare({ view, bounds, color }: CropRequest) {
    const composition = await editImage(uri, async (image) => {
      const placement = resolveAvatarPlacement(view, bounds, image);
      const shrink = containScale(image, { width: FIT_SOURCE_SIDE, height: FIT_SOURCE_SIDE });
      if (shrink < 1) await image.resize({ width: Math.round(image.width * shrink) });
      return { uri: await image.save({ mimeType: "image/png" }), placement, color };
    });
    return { draft: await drawOnSquare(composition) };
  }

  return async function crop(request: CropRequest): Promise<ImageDraft> {
    if (last && (isWholeGif(request) || last.key === keyOf(request, last.bitmap))) return last.draft;
    let result: { bitmap?: Size; draft: ImageDraft };
    if (isWholeGif(request)) result = { draft: await read(uri, mimeType) };
    else result = request.mode === "fit" ? await placeOnSquare(request) : await cut(request);
    last = { key: keyOf(request, result.bitmap), ...result };
    return last.draft;
  };
}
