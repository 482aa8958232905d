import { useEffect, useState } from "react";
import {
  clearUserAvatarPickerRecoveryDraft,
  loadUserAvatarPickerRecoveryDraft,
  saveUserAvatarPickerRecoveryDraft,
  type RecoverySource,
} from "@/data/pickerRecovery";
import { files } from "@/platform/files";
import { chosenImage, type ImageDraft, type ImageEdit } from "@/session/imageEdits";
import { useAppStore } from "@/session/store";

export const MAX_NAME_LENGTH = 24;

type ProfileDraft = { preferredName: string; preferenceText: string; avatar: ImageEdit };

/** The user's profile while they edit it: nothing counts before it is saved. */
export function useProfileDraft(userId: string, source: RecoverySource) {
  const [saved] = useState(() => {
    const { preferredName = "", preferenceText = "" } = useAppStore.getState().me ?? {};
    return { preferredName, preferenceText };
  });
  const [draft, setDraft] = useState<ProfileDraft>({ ...saved, avatar: null });
  const [isEditingAvatar, setEditingAvatar] = useState(false);
  const name = draft.preferredName.trim();
  const nameLength = [...name].length;

  useEffect(() => {
    let shown = true;
    async function resume() {
      const interrupted = userId && (await loadUserAvatarPickerRecoveryDraft(userId));
      if (!interrupted || interrupted.page !== "personalization") return;
      const { preferredName, preferenceText, avatarUri } = interrupted;
      const avatar = avatarUri ? await readImage(avatarUri) : null;
      if (!shown) return;
      setDraft({ preferredName, preferenceText, avatar });
      setEditingAvatar(true);
    }
    // A draft that can't be read costs the user a few words, not the page.
    resume().catch(() => undefined);
    return () => {
      shown = false;
    };
  }, [userId]);

  return {
    draft,
    change: (part: Partial<ProfileDraft>) => setDraft((current) => ({ ...current, ...part })),
    isDirty:
      name !== saved.preferredName || draft.preferenceText.trim() !== saved.preferenceText || Boolean(draft.avatar),
    isValid: nameLength > 0 && nameLength <= MAX_NAME_LENGTH,
    isEditingAvatar,
    setEditingAvatar,
    /** The app may not survive the system's picker. */
    async keepForRecovery() {
      if (!userId) return;
      const { preferredName, preferenceText, avatar } = draft;
      const avatarUri = chosenImage(avatar)?.uri ?? "";
      const interrupted = {
        userId,
        page: "personalization",
        source,
        preferredName,
        preferenceText,
        avatarUri,
      } as const;
      await saveUserAvatarPickerRecoveryDraft(interrupted).catch(() => undefined);
    },
    dropRecovery: () => void clearUserAvatarPickerRecoveryDraft().catch(() => undefined),
  };
}

async function readImage(uri: string): Promise<ImageDraft | null> {
  try {
    return { uri, mimeType: "image/jpeg", content: await files.readBytes(uri) };
  } catch {
    return null;
  }
}
