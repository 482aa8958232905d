import { showFeedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { getCompanionClient, type CompanionClient } from "@/core/rpc/client";
import { companionRPCErrorMessage } from "@/core/rpc/failureTexts";
import { currentSession, type SessionGuard } from "@/core/sessionGuard";
import { ensureCompanionRevision } from "@/data/sync/pullSync";
import { requireSession, SessionEnded } from "./lifecycle";
import { session, setSession, type SessionState } from "./state";

interface Save<Result> {
  /** Up while the save runs. Its failure goes to the field beside it: from "beingSaving" to "beingError". */
  flag: Extract<keyof SessionState, `${string}Saving` | `${string}Submitting`>;
  /** Given when the save is refused or fails. */
  refused: Result;
  /** The text for a failure: one key for all, or a function of the failure. */
  failure: string | ((failure: unknown) => string);
  run(context: { client: CompanionClient; accessToken: string; guard: SessionGuard }): Promise<Result>;
}

/**
 * What every save of a preference has in common: one at a time, its flag and error text, and silence once the
 * session it belonged to has ended.
 */
export async function save<Result>({ flag, refused, failure, run }: Save<Result>): Promise<Result> {
  const errorField = flag.replace(/(Saving|Submitting)$/, "Error");
  const { accessToken } = session();
  if (!accessToken) {
    // Opened without a network, the app shows its data all the same: a tap there must say why it does nothing.
    if (session().authPhase !== "logged_out") setSession({ [errorField]: t("errors.local.serverUnavailable") });
    return refused;
  }
  if (session()[flag]) return refused;
  const guard = currentSession();
  setSession({ [flag]: true, [errorField]: "" });
  try {
    const result = await run({ client: getCompanionClient({ accessToken }), accessToken, guard });
    requireSession(guard);
    setSession({ [flag]: false });
    return result;
  } catch (cause) {
    if (cause instanceof SessionEnded || !guard.holds()) return refused;
    const text = typeof failure === "string" ? companionRPCErrorMessage(cause, failure) : failure(cause);
    setSession({ [flag]: false, [errorField]: text });
    return refused;
  }
}

/** Waits until the device has what a server's answer speaks of; 0 names nothing to wait for. */
export async function reachRevision(accessToken: string, revision: bigint): Promise<void> {
  if (revision > 0n) await ensureCompanionRevision(accessToken, revision);
}

/** The server has saved the change; a device that can't catch up now says so and goes on. */
export async function reachOrWarn(
  guard: SessionGuard,
  accessToken: string,
  revision: bigint,
  warningKey: string,
): Promise<void> {
  requireSession(guard);
  await reachRevision(accessToken, revision).catch(() => {
    if (guard.holds()) showFeedback({ kind: "warning", text: t(warningKey) });
  });
  requireSession(guard);
}
