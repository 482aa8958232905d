import { applyClientSettings, useClientSettings, type ClientSettingsUpdate } from "@/core/settings/clientSettings";
import type { JsonRecord } from "@/core/shared/json";
import { keepSettings } from "@/data/keptSettings";
import { applyLocalModelCatalog } from "@/data/projections/modelCatalog";
import { createRetry } from "./retry";

/**
 * Takes over the settings that the server sends. Where they don't fit what the device holds, it asks for all of them:
 * once for each connection at once, then ever more rarely, since the next answer may fit as little.
 */
export function createSettingsReceiver(requestSnapshot: () => void) {
  const again = createRetry(async () => requestSnapshot());
  let hasAsked = false;
  const ask = () => {
    if (hasAsked) return again.later();
    hasAsked = true;
    requestSnapshot();
  };

  return {
    async receive(content: JsonRecord): Promise<void> {
      const setting = content as unknown as ClientSettingsUpdate;
      const result = applyClientSettings(setting);
      if (result === "applied") void keepSettings();
      if (result === "resync") ask();
      const items = setting.items ?? {};
      const bringsModels = setting.mode === "snapshot" || "model_catalog" in items || "modelCatalog" in items;
      if (result !== "applied" || !bringsModels) return;
      const { modelCatalog } = useClientSettings.getState().values;
      // Where the device can't store them, as on a full disk, the next snapshot fails the same way.
      await applyLocalModelCatalog(modelCatalog?.models ?? []).catch(ask);
    },
    /** A new connection begins anew. */
    reset(): void {
      hasAsked = false;
      again.reset();
    },
  };
}
