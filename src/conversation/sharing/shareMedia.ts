import type { ImageProps, ImageSourcePropType } from "react-native";
import type { PrepareKeepsakeShareResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import { materializeLocalAttachment } from "@/data/media/attachments";
import {
  materializeBeingAvatar,
  materializeBeingChatBackground,
  materializeUserAvatar,
} from "@/data/media/imageCaches";
import { files } from "@/platform/files";
import { discardImage, editImage } from "@/platform/images";
import { growthImageSize, type PackagedPicture } from "@/ui/growth/pictures";
import type { Size } from "@/ui/media/placement";
import { measureImage } from "@/ui/media/useImageSize";
import { MAX_PIXELS } from "./exportKeepsakePage";

/** Everything that a page shows beside its words, on this device. */
export interface KeepsakeShareMedia {
  userAvatar: string;
  beingAvatar: string;
  background?: { source: ImageSourcePropType; size: Size };
  /** By attachment. */
  images: ReadonlyMap<string, PageImage & { aspectRatio: number }>;
}

type PageImage = { uri: string; resizeMethod?: ImageProps["resizeMethod"] };

type Look = {
  userAvatarRef: string;
  beingAvatarRef: string;
  backgroundRef: string;
  /** Comes with the app, and takes the place of the reference. */
  backgroundSource?: PackagedPicture;
};

type Content = Pick<PrepareKeepsakeShareResponse, "materials" | "images">;

export async function prepareKeepsakeShareMedia(
  accessToken: string,
  { materials, images }: Content,
  look: Look,
  /** Aborts when the page is needed no more. */
  closing: AbortSignal,
): Promise<KeepsakeShareMedia> {
  const isShown = (fromUser: boolean) => materials.some(({ role }) => (role === "user") === fromUser);
  const shown = async (uri: Promise<string>) => files.displayUri(await uri);
  const [userAvatar, beingAvatar, background, measured] = await Promise.all([
    look.userAvatarRef && isShown(true) ? shown(materializeUserAvatar(accessToken, look.userAvatarRef)) : "",
    look.beingAvatarRef && isShown(false) ? shown(materializeBeingAvatar(accessToken, look.beingAvatarRef)) : "",
    prepareBackground(accessToken, look),
    Promise.all(
      images
        .flatMap(({ attachments }) => attachments)
        .map(async (image) => {
          const uri = await shown(
            materializeLocalAttachment(accessToken, {
              id: image.id,
              client_attachment_id: image.clientAttachmentId || `server-${image.id}`,
              file_name: image.fileName,
              mime_type: image.mimeType,
              size: Number(image.size),
              content_sha256: image.contentSha256,
            }),
          );
          const size = await sizeOf(uri, "image_size");
          const drawn = await readable(uri, size, closing);
          return [image.id, { ...drawn, aspectRatio: size.width / size.height }] as const;
        }),
    ),
  ]);
  return { userAvatar, beingAvatar, background, images: new Map(measured) };
}

/** React Native draws pictures with at most this many pixels on their longer side. */
const LONGEST_SIDE = 2048;

/** Of a long screenshot, too few would be left to read it. */
async function readable(uri: string, { width, height }: Size, closing: AbortSignal): Promise<PageImage> {
  if (height <= LONGEST_SIDE || height < 3 * width) return { uri };
  const scale = Math.sqrt(MAX_PIXELS / (width * height));
  if (scale >= 1) return { uri, resizeMethod: "none" };
  // Android draws none at all that is larger.
  const copy = await editImage(uri, async (image) => {
    await image.resize({ width: Math.floor(width * scale) });
    return image.save({ mimeType: "image/jpeg", quality: 0.9 });
  });
  closing.addEventListener("abort", () => void discardImage(copy));
  return { uri: copy, resizeMethod: "none" };
}

async function prepareBackground(accessToken: string, { backgroundRef, backgroundSource }: Look) {
  if (backgroundSource !== undefined) {
    const { uri, width, height } = growthImageSize(backgroundSource);
    const size = width > 0 && height > 0 ? { width, height } : await sizeOf(uri, "background_size");
    return { source: backgroundSource, size };
  }
  if (!backgroundRef) return undefined;
  const uri = await files.displayUri(await materializeBeingChatBackground(accessToken, backgroundRef));
  return { source: { uri }, size: await sizeOf(uri, "background_size") };
}

async function sizeOf(uri: string, failure: string): Promise<Size> {
  const { size } = await measureImage(uri);
  if (!size || !(size.width > 0 && size.height > 0)) throw new Error(failure);
  return size;
}
