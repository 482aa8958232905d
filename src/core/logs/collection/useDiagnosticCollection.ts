import { useCallback, useEffect, useRef } from "react";
import { createDiagnosticCollection, type DiagnosticCollection } from "./diagnosticCollection";

/** Lets the server ask this device for a day's log. The trigger stays the same while the session's token changes. */
export function useDiagnosticCollection(accessToken: string | null, enabled: boolean): (newRound?: boolean) => void {
  const collection = useRef<DiagnosticCollection>(null);
  useEffect(() => {
    if (!enabled || !accessToken) return;
    const running = createDiagnosticCollection(accessToken);
    collection.current = running;
    return () => {
      collection.current = null;
      running.dispose();
    };
  }, [accessToken, enabled]);
  return useCallback((newRound = false) => collection.current?.trigger(newRound), []);
}
