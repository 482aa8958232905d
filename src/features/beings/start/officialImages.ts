import { Asset } from "expo-asset";
import { editImage } from "@/platform/images";
import type { ChatBackgroundDraft, ImageDraft } from "@/session/imageEdits";
import { readBeingAvatarBytes } from "@/ui/pickers";

const AVATAR_SIDE = 512;
const mimeType = "image/jpeg";

/** A packaged portrait as a being's avatar, its upper square, and whole as what lies behind their chats. */
export async function picturesFrom(
  portrait: number,
): Promise<{ avatar: ImageDraft; chatBackground: ChatBackgroundDraft }> {
  const asset = await Asset.fromModule(portrait).downloadAsync();
  const drawn = await editImage(asset.localUri ?? asset.uri, async (image) => {
    const { width, height } = image;
    const background = await image.save({ mimeType, quality: 0.8 });
    const side = Math.min(width, height);
    await image.crop({ x: (width - side) / 2, y: 0, width: side, height: side });
    await image.resize({ width: AVATAR_SIDE, height: AVATAR_SIDE });
    return { width, height, background, avatar: await image.save({ mimeType, quality: 0.85 }) };
  });
  const avatar = { uri: drawn.avatar, mimeType, content: await readBeingAvatarBytes(drawn.avatar) };
  const chatBackground = {
    uri: drawn.background,
    mimeType,
    content: await readBeingAvatarBytes(drawn.background),
    width: drawn.width,
    height: drawn.height,
    focalX: 0.5,
    focalY: 0.3,
    zoom: 1,
    surfaceTransparency: 0.82,
  };
  return { avatar, chatBackground };
}
