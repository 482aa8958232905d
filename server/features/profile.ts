/*
 * Answers the calls by which a user sets up and changes their own account, from onboarding to
 * minor mode. Handlers that change the user record go through account.changeUser and hand its
 * result back as requiredRevision. The custom prompt, the minor mode password and the end of the
 * time zone lock stay in notes instead, kept per account, so changing the prompt yields no
 * revision.
 */
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { createBeing } from "./beings";
import { saveImage } from "./images";
import { welcomeTo } from "./phone/life";
import { showPerson } from "./social";

const TIME_ZONE_COOLDOWN_MS = 24 * 60 * 60 * 1000;

const notes = keptWith((_account: Account) => ({ customPrompt: "", minorModePassword: "", timeZoneLockedUntil: 0 }));

/**
 * Throws instead of returning a verdict, so callers run it before they change anything. The format
 * is checked first; the comparison is skipped while no password is kept.
 */
function checkMinorModePassword(account: Account, password: string) {
  if (!/^\d{4}$/.test(password)) throw refusal("minorMode.passwordFormat");
  const kept = notes(account).minorModePassword;
  if (kept && kept !== password) throw refusal("minorMode.passwordIncorrect");
}

/**
 * Looks for the being by its source_type, so switching minor mode on again finds the same one
 * instead of creating a second. The language matters at creation alone; a later change of language
 * doesn't rename it here.
 */
function minorModeBeing(server: Companion, account: Account) {
  const known = account.ledger.all("beings").find((being) => being.source_type === "minor_mode");
  return (
    known ??
    createBeing(server, account, {
      name: account.language.startsWith("zh") ? "小芽" : "Sprout",
      source_type: "minor_mode",
    })
  );
}

export const profile: Feature = {
  calls: {
    // Sets the time zone without starting the cooldown, so setUserTimeZone can still change it
    // right afterwards.
    completeNewUserOnboarding({ preferredName, timeZone, preferenceText }, { server, account }) {
      const requiredRevision = account.changeUser({
        preferred_name: preferredName,
        time_zone: timeZone,
        preference_text: preferenceText,
        app_onboarding_completed_at: Date.now(),
      });
      welcomeTo(server, account);
      return { requiredRevision, user: { userId: account.id, minorModeEnabled: account.user.minor_mode_enabled } };
    },
    setUserTimeZone({ timeZone }, { account }) {
      const kept = notes(account);
      if (kept.timeZoneLockedUntil > Date.now()) {
        return { ok: false, nextAllowedChangeAtMs: BigInt(kept.timeZoneLockedUntil) };
      }
      // A refused attempt returns above, so it doesn't push the lock further out. A change at noon
      // on Monday allows the next one from noon on Tuesday.
      kept.timeZoneLockedUntil = Date.now() + TIME_ZONE_COOLDOWN_MS;
      return { ok: true, requiredRevision: account.changeUser({ time_zone: timeZone }) };
    },
    updateUserPersonalization({ preferredName, preferenceText, userAvatar }, { server, account }) {
      const avatarRef = saveImage(server, account, userAvatar, account.user.avatar_ref);
      const requiredRevision = account.changeUser({
        preferred_name: preferredName,
        preference_text: preferenceText,
        avatar_ref: avatarRef,
      });
      showPerson(server, account);
      return { ok: true, user: { userId: account.id, avatarRef }, requiredRevision };
    },
    // The stored flag is the opposite of the one in the call: enabled true stores
    // proactive_messages_disabled false.
    updateProactiveMessageSettings: ({ enabled }, { account }) => ({
      ok: true,
      requiredRevision: account.changeUser({ proactive_messages_disabled: !enabled }),
    }),
    updateHistoricalMessageEditingSettings: ({ enabled }, { account }) => ({
      ok: true,
      requiredRevision: account.changeUser({ allow_historical_message_editing: enabled }),
    }),
    updateChatBubbleSkin: ({ chatBubbleSkin }, { account }) => ({
      ok: true,
      requiredRevision: account.changeUser({ chat_bubble_skin: chatBubbleSkin }),
    }),
    getUserCustomPrompt: (_, { account }) => ({ prompt: notes(account).customPrompt }),
    setUserCustomPrompt({ prompt }, { account }) {
      notes(account).customPrompt = prompt;
      return {};
    },
    enableMinorMode({ password }, { server, account }) {
      checkMinorModePassword(account, password);
      notes(account).minorModePassword = password;
      const being = minorModeBeing(server, account);
      const requiredRevision = account.changeUser({
        minor_mode_enabled: true,
        minor_mode_prompt_pending: false,
        minor_mode_password_configured: true,
      });
      return { ok: true, being: { beingId: being.id }, requiredRevision };
    },
    // The kept password and the being stay, so switching the mode on again takes the same four
    // digits.
    disableMinorMode({ password }, { account }) {
      checkMinorModePassword(account, password);
      return { ok: true, requiredRevision: account.changeUser({ minor_mode_enabled: false }) };
    },
    dismissMinorModePrompt: (_, { account }) => ({
      requiredRevision: account.changeUser({ minor_mode_prompt_pending: false }),
    }),
  },
};
