/*
 * Saves the signed-in user's settings on the server and reads the custom prompt back. Each change
 * runs through save, which gets a flag, a value for refusal, an error text and the call itself.
 * Where the setting is part of the local profile, showSaved then brings the device to the revision
 * in the answer, rereads the stored profile and puts it into the session. The guard ties this to
 * the session that began the save, so it is checked again after waiting.
 */
import { t } from "@/core/i18n";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { requireSession, type SessionGuard } from "@/core/sessionGuard";
import { storeUserAvatarDraft } from "@/data/media/imageCaches";
import { readLocalUserProfile, type LocalUserProfile } from "@/data/projections/userProfile";
import { askServer } from "../server/askServer";
import { catchUp, reachOrWarn, save, showFailure, type FormSave } from "../server/saving";
import { setSession } from "../state";
import { avatarForRPC, keepImage, type ImageEdit } from "./imageEdits";

async function rereadProfile(guard: SessionGuard): Promise<LocalUserProfile> {
  const me = await readLocalUserProfile();
  // Checked after the read, since the user may have changed while it ran; the profile must not
  // reach another session.
  requireSession(guard);
  if (!me) throw new Error("local_user_profile_missing");
  return me;
}

/** The server has saved it; a device that can't catch up now says so and shows it later. */
async function showSaved(guard: SessionGuard, revision: bigint): Promise<void> {
  await reachOrWarn(guard, revision, "errors.local.savedOffline");
  // The whole stored profile replaces me instead of a patch with the new value, so the session
  // shows what the device has stored.
  setSession({ me: await rereadProfile(guard) });
}

interface TimeZoneResult {
  /**
   * Also true when an earlier try had already made the change.
   */
  ok: boolean;
  /** When the next change is allowed, in milliseconds since the epoch; 0 without a limit. */
  nextAllowedChangeAtMs: number;
}

/**
 * A refusal because of the time limit is a result with the time of the next change; other failures
 * go through save and its error text.
 */
export function setUserTimeZone(timeZone: string): Promise<TimeZoneResult | null> {
  return save<TimeZoneResult | null>({
    flag: "timeZoneSaving",
    refused: null,
    failure: "errors.operations.saveTimeZoneFailed",
    async run({ client, guard }) {
      // Trimmed once, because the comparison with the stored profile below needs exactly the text
      // that was sent.
      const zone = timeZone.trim();
      const answer = await client.setUserTimeZone({ timeZone: zone });
      const nextAllowed = Number(answer.nextAllowedChangeAtMs ?? 0n);
      // The answer holds a bigint. One beyond the safe range, such as 9007199254740992, becomes 0
      // and so counts as no limit.
      const nextAllowedChangeAtMs = Number.isSafeInteger(nextAllowed) ? nextAllowed : 0;
      if (!answer.ok) {
        // An earlier try may have changed the time zone although its answer got lost. The server then refuses the
        // repeated change.
        await catchUp();
        // Needs the catchUp above: without it the stored profile could predate the earlier try and
        // a change that succeeded would be reported as refused.
        if ((await rereadProfile(guard)).timeZone === zone) return { ok: true, nextAllowedChangeAtMs: 0 };
        if (nextAllowedChangeAtMs > 0) return { ok: false, nextAllowedChangeAtMs };
        throw new Error(t("errors.operations.saveTimeZoneFailed"));
      }
      await showSaved(guard, answer.requiredRevision);
      return { ok: true, nextAllowedChangeAtMs: 0 };
    },
  });
}

interface PersonalizationInput {
  preferredName: string;
  preferenceText: string;
  userAvatar?: ImageEdit;
}

/**
 * The form's own options override the defaults above them, but run comes after the spread and
 * can't be replaced.
 */
export function updateUserPersonalization(input: PersonalizationInput, form?: FormSave): Promise<boolean> {
  return save({
    flag: "personalizationSaving",
    refused: false,
    failure: "errors.operations.savePersonalizationFailed",
    ...form,
    async run({ client, guard }) {
      const answer = await client.updateUserPersonalization({
        preferredName: input.preferredName.trim(),
        preferenceText: input.preferenceText.trim(),
        userAvatar: avatarForRPC(input.userAvatar),
      });
      // Without this check, the picture could be stored on the device after the session that chose
      // it has ended.
      requireSession(guard);
      // This only saves a download: after a failure the picture is downloaded when it is shown.
      await keepImage(input.userAvatar, answer.user?.avatarRef, storeUserAvatarDraft).catch(() => undefined);
      await showSaved(guard, answer.requiredRevision);
      return answer.ok;
    },
  });
}

export function updateProactiveMessages(enabled: boolean): Promise<boolean> {
  return save({
    flag: "proactiveMessagesSaving",
    refused: false,
    failure: "errors.operations.saveProactiveMessagesFailed",
    async run({ client, guard }) {
      const answer = await client.updateProactiveMessageSettings({ enabled });
      // Throwing leaves showSaved out, so the session keeps its profile, and save receives a
      // failure to report.
      if (!answer.ok) throw new Error("proactive_settings_not_saved");
      await showSaved(guard, answer.requiredRevision);
      return true;
    },
  });
}

export function updateHistoricalMessageEditing(enabled: boolean): Promise<boolean> {
  return save({
    flag: "historicalMessageEditingSaving",
    refused: false,
    failure: "errors.operations.saveHistoricalMessageEditingFailed",
    async run({ client, guard }) {
      const answer = await client.updateHistoricalMessageEditingSettings({ enabled });
      await showSaved(guard, answer.requiredRevision);
      return answer.ok;
    },
  });
}

export function updateChatBubbleSkin(chatBubbleSkin: string): Promise<boolean> {
  return save({
    flag: "chatBubbleSkinSaving",
    refused: false,
    failure: "errors.operations.saveChatBubbleSkinFailed",
    async run({ client, guard }) {
      const answer = await client.updateChatBubbleSkin({ chatBubbleSkin });
      if (!answer.ok) throw new Error("bubble_skin_not_saved");
      await showSaved(guard, answer.requiredRevision);
      return true;
    },
  });
}

/**
 * Sends the text untrimmed. Nothing is written to the session afterwards, so it needs neither the
 * guard nor a reread profile.
 */
export function setUserCustomPrompt(prompt: string): Promise<boolean> {
  return save({
    flag: "customPromptSaving",
    refused: false,
    failure: "errors.operations.savePromptFailed",
    async run({ client }) {
      await client.setUserCustomPrompt({ prompt });
      return true;
    },
  });
}

/**
 * Null means that no prompt was read: after a failure with a message, after an ended session
 * silently. An empty prompt comes back as an empty string.
 */
export async function getUserCustomPrompt(): Promise<string | null> {
  const answer = await askServer((client) => client.getUserCustomPrompt({}));
  if (answer.kind === "failed") {
    showFailure(companionRPCErrorMessage(answer.failure, "errors.operations.loadPromptFailed"));
  }
  return answer.kind === "answered" ? answer.data.prompt : null;
}
