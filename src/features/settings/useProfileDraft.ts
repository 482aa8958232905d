import { useEffect, useEffectEvent, useState } from "react";
import {
  clearUserAvatarPickerRecoveryDraft,
  loadUserAvatarPickerRecoveryDraft,
  saveUserAvatarPickerRecoveryDraft,
  type RecoverySource,
} from "@/data/pickerRecovery";
import { files } from "@/platform/files";
import { chosenImage, type ImageDraft, type ImageEdit } from "@/session/account/imageEdits";
import { useAppStore } from "@/session/store";
import { preferredNameProblem } from "@/ui/kit";
import { useForm } from "@/ui/page";

interface ProfileDraft {
  preferredName: string;
  preferenceText: string;
  avatar?: ImageEdit;
}

/** The user's profile while they edit it: nothing counts before it is saved. */
export function useProfileDraft(userId: string, source: RecoverySource, goBack: () => void) {
  const preferredName = useAppStore(({ me }) => me?.preferredName ?? "");
  const preferenceText = useAppStore(({ me }) => me?.preferenceText ?? "");
  const form = useForm<ProfileDraft>({
    about: ["profile"],
    stored: { preferredName, preferenceText },
    hasChanges: ({ preferredName: name = preferredName, preferenceText: text = preferenceText, avatar }) =>
      name.trim() !== preferredName || text.trim() !== preferenceText || Boolean(avatar),
    goBack,
  });
  const { draft, change } = form;
  const [isEditingAvatar, setEditingAvatar] = useState(false);

  const resume = useEffectEvent(async (isShown: () => boolean) => {
    const interrupted = userId && (await loadUserAvatarPickerRecoveryDraft(userId));
    if (!interrupted || interrupted.page !== "personalization") return;
    const { preferredName, preferenceText, avatarUri } = interrupted;
    const avatar = avatarUri ? await readImage(avatarUri) : null;
    if (!isShown()) return;
    change({ preferredName, preferenceText, avatar });
    setEditingAvatar(true);
  });
  useEffect(() => {
    let shown = true;
    // If the draft can't be read, the user has to type a few words again, but the page still works.
    resume(() => shown).catch(() => undefined);
    return () => {
      shown = false;
    };
  }, [userId]);

  return {
    form,
    knownName: preferredName,
    nameProblem: preferredNameProblem(draft.preferredName, preferredName),
    isEditingAvatar,
    setEditingAvatar,
    /** Called before the system's picker opens: Android may end the app meanwhile. */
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
