import { applyClientSettings, useClientSettings, type ClientSettingsUpdate } from "@/core/settings/clientSettings";
import type { JsonRecord } from "@/core/shared/json";
import { keepSettings } from "@/data/keptSettings";
import { applyLocalModelCatalog } from "@/data/projections/modelCatalog";
import { createRetry } from "./retry";

/**
 * Applies the settings that the server sends. If a change doesn't fit the settings on the device, it asks for all of
 * them: the first time on each connection at once, then after longer and longer waits, since the next answer may not
 * fit either.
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
      // If the device can't store the catalog, as on a full disk, the next snapshot fails the same way: `ask` waits
      // longer each time.
      await applyLocalModelCatalog(modelCatalog?.models ?? []).catch(ask);
    },
    /** Called when the connection ends. */
    reset(): void {
      hasAsked = false;
      again.reset();
    },
  };
}
