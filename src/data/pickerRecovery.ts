import { parseRecord } from "@/core/shared/json";
import { secureStorage } from "@/platform/secureStorage";

// Android may end the app while a system picker is in front. Before a page opens one, it writes down where the user
// was and what they had typed; when the picker returns, the page deletes that again. What is found at the next start
// leads back to the page, whose editor then collects the picked file.

export type RecoverySource = "phone" | "chat";

/** The whole form of the migration flow. Image addresses are "" where there is no image. */
export type OnboardingAvatarRecoveryDraft = {
  flow: string;
  userId: string;
  step: string;
  preferredName: string;
  preferenceText: string;
  timeZone: string;
  importHistory?: boolean;
  beingName: string;
  beingDescription: string;
  beingInstruction: string;
  avatarUri?: string;
  avatarEditorVisible?: boolean;
  userAvatarUri?: string;
  userAvatarEditorVisible?: boolean;
  backgroundUri?: string;
  backgroundWidth?: number;
  backgroundHeight?: number;
  backgroundFocalX?: number;
  backgroundFocalY?: number;
  backgroundZoom?: number;
  backgroundSurfaceTransparency?: number;
  backgroundEditorVisible?: boolean;
  /** Absent until the website's chats have loaded. */
  selectedChatIds?: string[];
};

type ChatImportPickerRecoveryDraft = { userId: string; source: string };

export type BeingImagePickerRecoveryDraft = {
  userId: string;
  mode: "new" | "current";
  /** "" for a new being. */
  beingId: string;
  editor: "avatar" | "background";
  source: RecoverySource;
  /** What the user had changed on the page, by field. What they hadn't touched is absent. */
  edits?: object;
};

type UserAvatarPickerRecoveryDraft = {
  userId: string;
  page: "personalization";
  source: RecoverySource;
  preferredName: string;
  preferenceText: string;
  avatarUri: string;
};

/** Stores one draft under one key. `loadOf` ignores the draft of another user. */
function draftSlot<Draft extends { userId: string }>(key: string) {
  async function load(): Promise<Draft | null> {
    return (parseRecord(await secureStorage.get(key)) ?? null) as Draft | null;
  }
  return {
    load,
    loadOf: async (userId: string) => {
      const draft = await load();
      return draft?.userId === userId ? draft : null;
    },
    save: (draft: Draft) => secureStorage.set(key, JSON.stringify(draft)),
    clear: () => secureStorage.remove(key),
  };
}

const onboarding = draftSlot<OnboardingAvatarRecoveryDraft>("ostrel_app_onboarding_avatar_recovery");
const chatImport = draftSlot<ChatImportPickerRecoveryDraft>("ostrel_app_chat_import_picker_recovery");
// Holds the avatar's draft as well as the background's.
const beingImage = draftSlot<BeingImagePickerRecoveryDraft>("ostrel_app_being_chat_background_picker_recovery");
const userAvatar = draftSlot<UserAvatarPickerRecoveryDraft>("ostrel_app_user_avatar_picker_recovery");

export const saveOnboardingAvatarRecoveryDraft = onboarding.save;
/** Also returns the draft of another user: callers check `flow` and `userId` themselves. */
export const loadOnboardingAvatarRecoveryDraft = onboarding.load;
export const clearOnboardingAvatarRecoveryDraft = onboarding.clear;

export const saveChatImportPickerRecoveryDraft = chatImport.save;
export const clearChatImportPickerRecoveryDraft = chatImport.clear;
/** Reads the draft and deletes it. A draft of another user is deleted, too, but not returned. */
export async function takeChatImportPickerRecoveryDraft(userId: string): Promise<ChatImportPickerRecoveryDraft | null> {
  const draft = await chatImport.loadOf(userId);
  await chatImport.clear();
  return draft;
}

export const saveBeingImagePickerRecoveryDraft = beingImage.save;
export const clearBeingImagePickerRecoveryDraft = beingImage.clear;
export async function loadBeingImagePickerRecoveryDraft(userId: string): Promise<BeingImagePickerRecoveryDraft | null> {
  const draft = await beingImage.loadOf(userId);
  return draft && { ...draft, editor: draft.editor ?? "background" };
}

export const saveUserAvatarPickerRecoveryDraft = userAvatar.save;
export const loadUserAvatarPickerRecoveryDraft = userAvatar.loadOf;
export const clearUserAvatarPickerRecoveryDraft = userAvatar.clear;
