/*
 * Exercises picker drafts through the real save, load and take functions, with storage underneath;
 * tests save before they read, since ownership is checked only on reading.
 */
import { secureStorage } from "@/platform/secureStorage";
import {
  loadBeingImagePickerRecoveryDraft,
  loadOnboardingAvatarRecoveryDraft,
  saveBeingImagePickerRecoveryDraft,
  saveChatImportPickerRecoveryDraft,
  takeChatImportPickerRecoveryDraft,
  type BeingImagePickerRecoveryDraft,
} from "./pickerRecovery";

it("takes an import draft once, and removes one of another user", async () => {
  const draft = { userId: "1", source: "other" };
  await saveChatImportPickerRecoveryDraft(draft);
  expect(await takeChatImportPickerRecoveryDraft("1")).toEqual(draft);
  expect(await takeChatImportPickerRecoveryDraft("1")).toBeNull();
  // The first take emptied the slot, so the draft is saved again. User 2's take returns null yet
  // still deletes it, which leaves nothing for user 1.
  await saveChatImportPickerRecoveryDraft(draft);
  expect(await takeChatImportPickerRecoveryDraft("2")).toBeNull();
  expect(await takeChatImportPickerRecoveryDraft("1")).toBeNull();
});

it("keeps a being's draft for its user, also one from before there were two editors", async () => {
  // The cast allows `editor` to be left out; loading then fills in "background".
  const draft = { userId: "1", mode: "new", beingId: "", source: "phone" } as BeingImagePickerRecoveryDraft;
  await saveBeingImagePickerRecoveryDraft(draft);
  expect(await loadBeingImagePickerRecoveryDraft("2")).toBeNull();
  expect(await loadBeingImagePickerRecoveryDraft("1")).toEqual({ ...draft, editor: "background" });
});

it("reads a damaged draft as none", async () => {
  await secureStorage.set("ostrel_app_onboarding_avatar_recovery", '{"userId":');
  expect(await loadOnboardingAvatarRecoveryDraft()).toBeNull();
});
