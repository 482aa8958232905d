import { Code } from "@connectrpc/connect";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { createBeing, identityOf, requireBeing, savedBeing } from "./beings";
import { saveImage } from "./images";
import { welcomeTo } from "./phone/life";

const tokenOf = (account: Account) => `legacy-${account.id}`;

/** Whether signing in to the account gives no access to the earlier website. */
export const lacksWebsite = keptWith((_account: Account) => ({ isTrue: false }));

/** How many memories the earlier website holds of each account. */
const LEGACY_MEMORIES = 12;

/** The beings that have already received these memories. */
const remembering = keptWith((_account: Account) => new Set<string>());

const DAY_MS = 24 * 60 * 60 * 1000;

/** The chats of the earlier website. Their messages follow when a chat is first opened. */
const WEBSITE_CHATS = [
  { id: "9001", title: "那把伞", messages: 214, daysAgo: 96 },
  { id: "9002", title: "搬家清单", messages: 58, daysAgo: 121 },
  { id: "9003", title: "如果明天不用上班", messages: 1_776, daysAgo: 203 },
];

function requireLegacyAccess(account: Account, token: string): void {
  if (!account.user.legacy_account || token !== tokenOf(account)) throw refusal("auth.sessionExpired");
}

/** The fields of a sign-in's answer that concern the earlier website. */
export function legacyAccess(account: Account) {
  const { legacy_account: isLegacy, preferred_name, app_onboarding_completed_at: onboardedAt } = account.user;
  if (!isLegacy) return {};
  return {
    legacyAccessToken: lacksWebsite(account).isTrue ? "" : tokenOf(account),
    legacyDisplayName: preferred_name ?? "",
    needsLegacyMigration: !onboardedAt,
  };
}

export function previewWebsiteChats(account: Account, token: string) {
  requireLegacyAccess(account, token);
  const conversations = WEBSITE_CHATS.map(({ id, title, messages, daysAgo }, index) => ({
    index,
    title,
    lastMessageAt: BigInt(Date.now() - daysAgo * DAY_MS),
    messageCount: messages,
    legacyChatId: id,
  }));
  return { provider: "website", conversations };
}

/** Gives the new chats, the latest first. */
export function importWebsiteChats(
  server: Companion,
  account: Account,
  beingId: string,
  { legacyAccessToken, chatIds }: { legacyAccessToken: string; chatIds: string[] },
): string[] {
  requireLegacyAccess(account, legacyAccessToken);
  const chats = WEBSITE_CHATS.filter(({ id }) => chatIds.includes(id)).map(({ title, daysAgo }) => ({
    id: server.newId(),
    being_id: beingId,
    title,
    memory_level: "medium",
    legacy_import_state: "pending",
    created_at: Date.now() - daysAgo * DAY_MS,
    updated_at: Date.now() - daysAgo * DAY_MS,
  }));
  account.change((write) => chats.forEach((chat) => write.put("chats", chat)));
  return chats.map(({ id }) => id);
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
      const token = lacksWebsite(account).isTrue && !request.importHistory ? "" : tokenOf(account);
      if (request.legacyAccessToken !== token) throw refusal("auth.sessionExpired", Code.Unauthenticated);
      const identity = request.being && identityOf(server, account, request.being);
      const being = identity && createBeing(server, account, identity);
      const website = request.importHistory ? request.chatImport?.website : undefined;
      if (being && website) importWebsiteChats(server, account, being.id, website);
      const avatarRef = saveImage(server, account, request.userAvatar, account.user.avatar_ref);
      const requiredRevision = account.changeUser({
        preferred_name: request.preferredName,
        time_zone: request.timeZone,
        preference_text: request.preferenceText,
        avatar_ref: avatarRef,
        app_onboarding_completed_at: Date.now(),
      });
      welcomeTo(server, account);
      const user = { userId: account.id, avatarRef, minorModeEnabled: account.user.minor_mode_enabled };
      return { being: being && savedBeing(being), user, requiredRevision };
    },
  },
};
