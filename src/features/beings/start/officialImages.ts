import { Asset } from "expo-asset";
import { editImage } from "@/platform/images";
import type { ChatBackgroundDraft, ImageDraft } from "@/session/imageEdits";
import { readBeingAvatarBytes } from "@/ui/pickers";

const AVATAR_SIDE = 512;
const mimeType = "image/jpeg";

async function uriOf(picture: number): Promise<string> {
  const asset = await Asset.fromModule(picture).downloadAsync();
  return asset.localUri ?? asset.uri;
}

type Pictures = { avatar: ImageDraft; chatBackground: ChatBackgroundDraft };

/** A character's packaged pictures: the upper square of their portrait as avatar, and their place behind the chats. */
export async function picturesOf({ portrait, place }: { portrait: number; place: number }): Promise<Pictures> {
  const face = await editImage(await uriOf(portrait), async (image) => {
    const side = Math.min(image.width, image.height);
    await image.crop({ x: (image.width - side) / 2, y: 0, width: side, height: side });
    await image.resize({ width: AVATAR_SIDE, height: AVATAR_SIDE });
    return image.save({ mimeType, quality: 0.85 });
  });
  const behind = await editImage(await uriOf(place), async (image) => {
    const { width, height } = image;
    return { uri: await image.save({ mimeType, quality: 0.8 }), width, height };
  });
  return {
    avatar: { uri: face, mimeType, content: await readBeingAvatarBytes(face) },
    chatBackground: {
      ...behind,
      mimeType,
      content: await readBeingAvatarBytes(behind.uri),
      focalX: 0.5,
      focalY: 0.3,
      zoom: 1,
      surfaceTransparency: 0.82,
    },
  };
}
