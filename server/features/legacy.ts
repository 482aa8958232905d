import { Code, ConnectError } from "@connectrpc/connect";
import type { Account } from "../account";
import { keptWith, refusal, type Feature } from "../feature";
import { createBeing, identityOf, requireBeing, savedBeing } from "./beings";
import { saveImage } from "./images";

const tokenOf = (account: Account) => `legacy-${account.id}`;

/** How many memories the earlier website holds of each account. */
const LEGACY_MEMORIES = 12;

/** The beings that have them already. */
const remembering = keptWith((_account: Account) => new Set<string>());

function requireLegacyAccess(account: Account, token: string): void {
  if (!account.user.legacy_account || token !== tokenOf(account)) throw refusal("auth.sessionExpired");
}

/** What a sign-in tells of the account's earlier website product. */
export function legacyAccess(account: Account) {
  const { legacy_account: isLegacy, preferred_name, app_onboarding_completed_at: onboardedAt } = account.user;
  if (!isLegacy) return {};
  return {
    legacyAccessToken: tokenOf(account),
    legacyDisplayName: preferred_name ?? "",
    needsLegacyMigration: !onboardedAt,
  };
}

/** Accounts that moved over from the earlier website product. */
export const legacy: Feature = {
  calls: {
    getLegacyOnboardingSummary(_, { account }) {
      if (!account.user.legacy_account) throw refusal("onboarding.legacyStatisticsUnavailable", Code.Unavailable);
      return { registeredAt: BigInt(Date.UTC(2024, 2, 9)), messageCount: 2_048n };
    },
    previewLegacyMemories({ legacyAccessToken }, { account }) {
      requireLegacyAccess(account, legacyAccessToken);
      return { memoryCount: BigInt(LEGACY_MEMORIES) };
    },
    importLegacyMemories({ beingId, legacyAccessToken, appendDuplicates }, { account }) {
      requireLegacyAccess(account, legacyAccessToken);
      requireBeing(account, beingId);
      const isKnown = remembering(account).has(beingId);
      remembering(account).add(beingId);
      return { importedCount: BigInt(isKnown && !appendDuplicates ? 0 : LEGACY_MEMORIES) };
    },
    completeLegacyOnboarding(request, { server, account }) {
      if (request.importHistory) throw new ConnectError("importing earlier chats is not built", Code.Unimplemented);
      if (request.legacyAccessToken !== tokenOf(account)) throw refusal("auth.sessionExpired", Code.Unauthenticated);
      const identity = request.being && identityOf(server, account, request.being);
      const being = identity && createBeing(server, account, identity);
      const avatarRef = saveImage(server, account, request.userAvatar, account.user.avatar_ref);
      const requiredRevision = account.changeUser({
        preferred_name: request.preferredName,
        time_zone: request.timeZone,
        preference_text: request.preferenceText,
        avatar_ref: avatarRef,
        app_onboarding_completed_at: Date.now(),
      });
      const user = { userId: account.id, avatarRef, minorModeEnabled: account.user.minor_mode_enabled };
      return { being: being && savedBeing(being), user, requiredRevision };
    },
  },
};
