import { useCallback, useEffect, useRef } from "react";
import { createDiagnosticCollection, type DiagnosticCollection } from "./diagnosticCollection";

/**
 * Lets the server ask this device for a day's log. A renewed token neither changes the returned function nor interrupts
 * a running upload.
 */
export function useDiagnosticCollection(
  userId: string | null,
  accessToken: string | null,
): (newRound?: boolean) => void {
  const collection = useRef<DiagnosticCollection>(null);
  const newestToken = useRef("");
  useEffect(() => {
    newestToken.current = accessToken ?? "";
  }, [accessToken]);
  const isSignedIn = Boolean(accessToken);
  useEffect(() => {
    if (!isSignedIn) return;
    const running = createDiagnosticCollection(() => newestToken.current);
    collection.current = running;
    return () => {
      collection.current = null;
      running.dispose();
    };
  }, [userId, isSignedIn]);
  return useCallback((newRound = false) => collection.current?.trigger(newRound), []);
}
