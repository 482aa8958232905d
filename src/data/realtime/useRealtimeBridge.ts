import { useEffect, useRef } from "react";
import { startRealtimeBridge, type RealtimeBridge, type RealtimeBridgeHandlers } from "./bridge";

interface Options extends RealtimeBridgeHandlers {
  enabled: boolean;
  userId: string | null;
  accessToken: string | null;
}

/**
 * Keeps the realtime session of the signed-in user running. Neither a changed handler nor a renewed token restarts it:
 * that would take the words of a running reply off the screen and refuse what is sent at that moment.
 */
export function useCompanionRealtimeBridge({ enabled, userId, accessToken, ...handlers }: Options): void {
  const latest = useRef<RealtimeBridgeHandlers>(handlers);
  useEffect(() => {
    latest.current = handlers;
  });
  const bridge = useRef<RealtimeBridge>(null);
  const token = enabled ? (accessToken?.trim() ?? "") : "";
  useEffect(() => {
    if (token && bridge.current?.renew(token)) return;
    bridge.current?.stop();
    bridge.current = token
      ? startRealtimeBridge({ userId: userId ?? "", accessToken: token }, () => latest.current)
      : null;
  }, [userId, token]);
  useEffect(
    () => () => {
      bridge.current?.stop();
      bridge.current = null;
    },
    [],
  );
}
