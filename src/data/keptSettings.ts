import { recallClientSettings, settingsToKeep, useClientSettings } from "@/core/settings/clientSettings";
import { parseRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";

/** With the account's other records: they go when those go. */
const KEY = "client_settings";

/** Keeps the server's settings for the next start, so that nothing moves in when they come again. */
export async function keepSettings(): Promise<void> {
  const { generation } = useClientSettings.getState();
  const text = JSON.stringify(settingsToKeep());
  await companionDatabase
    .write(async (writer) => {
      if (useClientSettings.getState().generation === generation) await writer.setLocalValue(KEY, text);
    })
    .catch(() => undefined);
}

/** A device that can't read them shows them when they come. */
export async function recallSettings(): Promise<void> {
  const { generation } = useClientSettings.getState();
  const text = await companionDatabase.getLocalValue(KEY).catch(() => undefined);
  const items = text && parseRecord(text);
  if (items && useClientSettings.getState().generation === generation) recallClientSettings(items);
}
