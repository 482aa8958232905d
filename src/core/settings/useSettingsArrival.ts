import { useEffect, useState } from "react";
import { useClientSettings, waitForClientSettings } from "./clientSettings";

/** Tells whether client settings are there. They come over the live connection, so they may be late or missing. */
export function useSettingsArrival() {
  const isReady = useClientSettings(({ isKnown }) => isKnown);
  const generation = useClientSettings((state) => state.generation);
  const [attempt, setAttempt] = useState(0);
  const wait = `${generation}:${attempt}`;
  const [failedWait, setFailedWait] = useState("");
  useEffect(() => {
    let isCurrent = true;
    waitForClientSettings().catch(() => isCurrent && setFailedWait(wait));
    return () => void (isCurrent = false);
  }, [wait]);
  return { isReady, hasFailed: !isReady && failedWait === wait, retry: () => setAttempt(attempt + 1) };
}
