import { createSerialQueue } from "@/core/shared/async";
import { secureStorage } from "@/platform/secureStorage";

// One after the other, so that a sign-out's deletions can't be overtaken by a save that began before them.
const enqueue = createSerialQueue<"secure">();

function secureText(key: string) {
  return {
    load: async () => (await enqueue("secure", () => secureStorage.get(key))) ?? "",
    save: (text: string) => enqueue("secure", () => secureStorage.set(key, text.trim())),
    clear: () => enqueue("secure", () => secureStorage.remove(key)),
  };
}

export const {
  load: loadRefreshToken,
  save: saveRefreshToken,
  clear: clearRefreshToken,
} = secureText("ostrel_app_refresh_token");

export const {
  load: loadLegacyAccessToken,
  save: saveLegacyAccessToken,
  clear: clearLegacyAccessToken,
} = secureText("ostrel_app_legacy_access_token");

export const {
  load: loadLegacyDisplayName,
  save: saveLegacyDisplayName,
  clear: clearLegacyDisplayName,
} = secureText("ostrel_app_legacy_display_name");

const legacyMigration = secureText("ostrel_app_needs_legacy_migration");

/** "1", "0", or null when no sign-in has stored the flag yet. */
export async function loadNeedsLegacyMigration(): Promise<string | null> {
  return (await legacyMigration.load()) || null;
}

export const saveNeedsLegacyMigration = (needed: boolean) => legacyMigration.save(needed ? "1" : "0");
export async function clearSessionKeys(): Promise<void> {
  await Promise.all([clearRefreshToken(), clearLegacyAccessToken(), clearLegacyDisplayName(), legacyMigration.clear()]);
}
