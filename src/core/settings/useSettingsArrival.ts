import { useEffect, useState } from "react";
import { useClientSettings, waitForClientSettings } from "./clientSettings";

/** Whether the server's settings are there: they come with the connection, which may be late or not come at all. */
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
