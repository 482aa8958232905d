import { storeBeingAvatarDraft, storeBeingChatBackgroundDraft } from "@/data/media/imageCaches";
import {
  avatarForRPC,
  chatBackgroundForRPC,
  keepImage,
  type ChatBackgroundDraft,
  type ImageEdit,
} from "../account/imageEdits";

/** What the user gives a being: its texts and pictures. */
export interface BeingIdentityInput {
  name: string;
  description: string;
  customInstruction: string;
  avatar?: ImageEdit;
  chatBackground?: ImageEdit<ChatBackgroundDraft>;
}

export function beingIdentityForRPC(identity: BeingIdentityInput) {
  return {
    name: identity.name.trim(),
    description: identity.description.trim(),
    customInstruction: identity.customInstruction.trim(),
    avatar: avatarForRPC(identity.avatar),
    chatBackground: chatBackgroundForRPC(identity.chatBackground),
  };
}

/** Never fails: a picture that can't be kept is downloaded when it is shown. */
export async function keepBeingImages(
  { avatar, chatBackground }: BeingIdentityInput,
  saved: { avatarRef: string; chatBackgroundRef: string } | undefined,
): Promise<void> {
  await Promise.allSettled([
    keepImage(avatar, saved?.avatarRef, storeBeingAvatarDraft),
    keepImage(chatBackground, saved?.chatBackgroundRef, storeBeingChatBackgroundDraft),
  ]);
}
