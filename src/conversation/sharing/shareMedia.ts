import type { ImageSourcePropType } from "react-native";
import type { PrepareKeepsakeShareResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import { materializeLocalAttachment } from "@/data/media/attachments";
import {
  materializeBeingAvatar,
  materializeBeingChatBackground,
  materializeUserAvatar,
} from "@/data/media/imageCaches";
import { files } from "@/platform/files";
import { growthImageSize, type PackagedPicture } from "@/ui/growth/pictures";
import { drawablePicture } from "@/ui/media/pixels";
import type { Size } from "@/ui/media/placement";
import { measureImage } from "@/ui/media/useImageSize";

/** Everything that a page shows beside its words, on this device. */
export interface KeepsakeShareMedia {
  userAvatar: string;
  beingAvatar: string;
  background?: { source: ImageSourcePropType; size: Size };
  /** By attachment. */
  images: ReadonlyMap<string, PageImage>;
}

type PageImage = { uri: string; size: Size };

/** All images in messages have this width. */
export const PAGE_IMAGE_WIDTH = 220;

type Look = {
  userAvatarRef: string;
  beingAvatarRef: string;
  backgroundRef: string;
  /** A background that comes with the app. It replaces `backgroundRef`. */
  backgroundSource?: PackagedPicture;
};

type Content = Pick<PrepareKeepsakeShareResponse, "materials" | "images">;

export async function prepareKeepsakeShareMedia(
  accessToken: string,
  { materials, images }: Content,
  look: Look,
  /** Aborted when the page is closed. */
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
          const original = { uri, size: await sizeOf(uri, "image_size") };
          return [image.id, await drawablePicture(original, PAGE_IMAGE_WIDTH, closing)] as const;
        }),
    ),
  ]);
  return { userAvatar, beingAvatar, background, images: new Map(measured) };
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
