import { recallClientSettings, settingsToKeep, useClientSettings } from "@/core/settings/clientSettings";
import { parseRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";

/** Stored in the account's database, so that it is deleted together with the account's other data. */
const KEY = "client_settings";

/**
 * Stores the server's settings for the next start, so that the screen doesn't change when the server sends them again.
 */
export async function keepSettings(): Promise<void> {
  const { generation } = useClientSettings.getState();
  const text = JSON.stringify(settingsToKeep());
  await companionDatabase
    .write(async (writer) => {
      if (useClientSettings.getState().generation === generation) await writer.setLocalValue(KEY, text);
    })
    .catch(() => undefined);
}

/** Applies the stored settings. If they can't be read, the app has none until the server sends them. */
export async function recallSettings(): Promise<void> {
  const { generation } = useClientSettings.getState();
  const text = await companionDatabase.getLocalValue(KEY).catch(() => undefined);
  const items = text && parseRecord(text);
  if (items && useClientSettings.getState().generation === generation) recallClientSettings(items);
}
