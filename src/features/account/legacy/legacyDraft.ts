import type { IdentityDraft } from "@/beings/form/BeingIdentityEditor";
import type { OnboardingAvatarRecoveryDraft } from "@/data/pickerRecovery";
import { chosenImage, type ChatBackgroundDraft, type ImageDraft, type ImageEdit } from "@/session/account/imageEdits";
import { readBeingAvatarBytes } from "@/ui/pickers";

export type LegacyStep = "letter" | "profile" | "preference" | "import" | "being";
export type LegacyEditor = "avatar" | "background" | "user_avatar";

/** Everything that a user of the earlier website enters during the migration. */
export interface LegacyDraft {
  step: LegacyStep;
  preferredName: string;
  timeZone: string;
  preferenceText: string;
  importHistory: boolean;
  userAvatar?: ImageEdit;
  being: IdentityDraft;
  /** Ids of the chats to import. Absent until the website's chats have loaded; then all of them are chosen. */
  selectedChatIds?: string[];
}

const DEFAULT_SURFACE_TRANSPARENCY = 0.35;

export function recoveryOf(draft: LegacyDraft, userId: string, editor?: LegacyEditor): OnboardingAvatarRecoveryDraft {
  const { being, userAvatar, selectedChatIds, ...texts } = draft;
  const background = chosenImage(being.chatBackground);
  return {
    ...texts,
    flow: "legacy",
    userId,
    beingName: being.name,
    beingDescription: being.description,
    beingInstruction: being.instruction,
    avatarUri: chosenImage(being.avatar)?.uri ?? "",
    avatarEditorVisible: editor === "avatar",
    userAvatarUri: chosenImage(userAvatar)?.uri ?? "",
    userAvatarEditorVisible: editor === "user_avatar",
    ...(background && {
      backgroundUri: background.uri,
      backgroundWidth: background.width,
      backgroundHeight: background.height,
      backgroundFocalX: background.focalX,
      backgroundFocalY: background.focalY,
      backgroundZoom: background.zoom,
      backgroundSurfaceTransparency: background.surfaceTransparency,
    }),
    backgroundEditorVisible: editor === "background",
    ...(selectedChatIds && { selectedChatIds }),
  };
}

async function imageAt(uri: string | undefined): Promise<ImageDraft | null> {
  if (!uri) return null;
  return readBeingAvatarBytes(uri).then(
    (content) => ({ uri, mimeType: "image/jpeg", content }),
    () => null,
  );
}

/** The pictures of a draft, ready to upload. One that is gone is left out. */
async function restoreOnboardingImages(draft: OnboardingAvatarRecoveryDraft) {
  const [avatar, userAvatar, background] = await Promise.all(
    [draft.avatarUri, draft.userAvatarUri, draft.backgroundUri].map(imageAt),
  );
  const chatBackground: ChatBackgroundDraft | null = background
    ? {
        ...background,
        width: draft.backgroundWidth || 1,
        height: draft.backgroundHeight || 1,
        focalX: draft.backgroundFocalX ?? 0.5,
        focalY: draft.backgroundFocalY ?? 0.5,
        zoom: draft.backgroundZoom || 1,
        surfaceTransparency: draft.backgroundSurfaceTransparency ?? DEFAULT_SURFACE_TRANSPARENCY,
      }
    : null;
  return { avatar, userAvatar, chatBackground };
}

const editorOf = (draft: OnboardingAvatarRecoveryDraft): LegacyEditor | undefined =>
  draft.userAvatarEditorVisible
    ? "user_avatar"
    : draft.avatarEditorVisible
      ? "avatar"
      : draft.backgroundEditorVisible
        ? "background"
        : undefined;

export async function restoreLegacyDraft(saved: OnboardingAvatarRecoveryDraft) {
  const { avatar, userAvatar, chatBackground } = await restoreOnboardingImages(saved);
  const { beingName: name, beingDescription: description, beingInstruction: instruction } = saved;
  const draft: LegacyDraft = {
    step: saved.step as LegacyStep,
    preferredName: saved.preferredName,
    timeZone: saved.timeZone,
    preferenceText: saved.preferenceText,
    importHistory: saved.importHistory ?? true,
    userAvatar,
    being: { name, description, instruction, avatar, chatBackground },
    selectedChatIds: saved.selectedChatIds,
  };
  return { draft, editor: editorOf(saved) };
}
