import { useCallback, useEffect, useRef, useState } from "react";
import { getCompanionClient } from "@/core/rpc/client";
import { companionRPCErrorReason, companionRPCMinimumSupportedAppVersion } from "@/core/rpc/failureTexts";
import { getClientAppInfo } from "@/core/settings/clientIdentity";
import { useIsMounted } from "@/core/shared/useIsMounted";
import { loadRefreshToken } from "@/session/signIn/sessionKeys";

interface Outcome {
  status: "checking" | "compatible" | "unsupported" | "unavailable";
  /** For "unavailable": the user has a stored session, and can go on without the server. */
  hasLocalSession: boolean;
  /** For "unsupported", as the server wrote it; may be empty. */
  minimumSupportedAppVersion: string;
}

export type ClientCompatibilityGate = Outcome & { canMountRoutes: boolean; retry: () => Promise<void> };

async function hasStoredSession(): Promise<boolean> {
  try {
    return (await loadRefreshToken()).trim() !== "";
  } catch {
    return false;
  }
}

type CheckResult = Partial<Outcome> & Pick<Outcome, "status">;

/** Asks the server whether this build may still be used. */
async function checkClientCompatibility(): Promise<CheckResult> {
  try {
    const answer = await getCompanionClient().checkClientCompatibility({ client: getClientAppInfo() });
    const { ok, minimumSupportedAppVersion } = answer;
    return { status: ok ? "compatible" : "unsupported", minimumSupportedAppVersion };
  } catch (failure) {
    if (companionRPCErrorReason(failure) === "auth.appVersionUnsupported") {
      const minimumSupportedAppVersion = companionRPCMinimumSupportedAppVersion(failure);
      return { status: "unsupported", minimumSupportedAppVersion };
    }
    return { status: "unavailable", hasLocalSession: await hasStoredSession() };
  }
}

let askedAhead: Promise<CheckResult> | undefined;

/** Asks the server while the app is still starting. The gate uses the answer once it is enabled. */
export function askAheadForCompatibility(moment: Promise<unknown>): void {
  askedAhead = moment.then(checkClientCompatibility);
}

/** Checks once each time it becomes enabled, and again on `retry`. */
export function useClientCompatibilityGate(enabled: boolean): ClientCompatibilityGate {
  const [outcome, setOutcome] = useState<Outcome>({
    status: "checking",
    hasLocalSession: false,
    minimumSupportedAppVersion: "",
  });
  const running = useRef<Promise<void>>(undefined);
  const isMounted = useIsMounted();

  const retry = useCallback((): Promise<void> => {
    const check = async () => {
      const show = (result: Partial<Outcome>) => isMounted() && setOutcome((before) => ({ ...before, ...result }));
      show({ status: "checking", hasLocalSession: false });
      const answer = askedAhead ?? checkClientCompatibility();
      askedAhead = undefined;
      const mayEnter = await hasStoredSession();
      if (mayEnter) show({ status: "unavailable", hasLocalSession: true });
      const result = await answer;
      // A user who is already in the app stays there: only an unsupported version closes it.
      if (!mayEnter || result.status !== "unavailable") show(result);
      running.current = undefined;
    };
    return (running.current ??= check());
  }, [isMounted]);

  useEffect(() => {
    if (enabled) void retry();
  }, [enabled, retry]);

  const { status, hasLocalSession } = outcome;
  const canMountRoutes = status === "compatible" || (status === "unavailable" && hasLocalSession);
  return { ...outcome, canMountRoutes, retry };
}
