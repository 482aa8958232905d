import { useEffect, useRef } from "react";
import { startRealtimeBridge, type RealtimeBridgeHandlers } from "./bridge";

interface Options extends RealtimeBridgeHandlers {
  enabled: boolean;
  accessToken: string | null;
}

/** Keeps the realtime session of the signed-in user running. A changed handler doesn't restart it. */
export function useCompanionRealtimeBridge({ enabled, accessToken, ...handlers }: Options): void {
  const latest = useRef<RealtimeBridgeHandlers>(handlers);
  useEffect(() => {
    latest.current = handlers;
  });
  const token = enabled ? (accessToken?.trim() ?? "") : "";
  useEffect(() => (token ? startRealtimeBridge(token, () => latest.current) : undefined), [token]);
}
