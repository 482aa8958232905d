import { useEffect, useRef } from "react";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";

/** Tries again with each new connection as long as something is missing that the server has. */
export function useOnReconnect(isMissing: boolean, tryAgain: () => void): void {
  const latest = useRef(tryAgain);
  useEffect(() => {
    latest.current = tryAgain;
  });
  useEffect(() => {
    if (!isMissing) return;
    return useCompanionRealtimeStore.subscribe((now, before) => {
      if (now.connectionState === "connected" && before.connectionState !== "connected") latest.current();
    });
  }, [isMissing]);
}
