import { useCallback } from "react";
import { scheduleOnRN } from "react-native-worklets";
import { logKeyboardDiagnostic } from "./keyboardDiagnostics";

/** The keyboard log for steps on the UI thread. `instanceId` tells one layout's records from another's. */
export function useUIThreadLog(instanceId: number) {
  return useCallback(
    (stage: string, data: object) => {
      "worklet";
      scheduleOnRN(logKeyboardDiagnostic, stage, { instanceId, ...data });
    },
    [instanceId],
  );
}
