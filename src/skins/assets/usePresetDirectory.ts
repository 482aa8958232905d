import { useCallback, useEffect, useState } from "react";
import { useClientSettings } from "@/core/settings/clientSettings";
import { useOnReconnect } from "@/ui/media/useOnReconnect";
import { loadPresetDirectory } from "../workspace/workspace";

type PresetDirectoryStatus = "loading" | "ready" | "failed";

/** Keeps the list of presets filled while a page needs it. */
export function usePresetDirectory(active: boolean): { status: PresetDirectoryStatus; retry: () => void } {
  const catalog = useClientSettings(({ values }) => values.versionAssets.catalog?.sha256);
  const generation = useClientSettings((state) => state.generation);
  const [retries, setRetries] = useState(0);
  const [status, setStatus] = useState<PresetDirectoryStatus>("loading");
  useEffect(() => {
    if (!active) return;
    const controller = new AbortController();
    const finish = (outcome: PresetDirectoryStatus) => () => {
      if (!controller.signal.aborted) setStatus(outcome);
    };
    setStatus("loading");
    loadPresetDirectory(controller.signal).then(finish("ready"), finish("failed"));
    return () => controller.abort();
  }, [active, catalog, generation, retries]);
  const retry = useCallback(() => setRetries((count) => count + 1), []);
  useOnReconnect(active && status === "failed", retry);
  return { status, retry };
}
