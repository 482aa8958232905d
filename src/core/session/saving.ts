import { t } from "../i18n";
import { getCompanionClient } from "../rpc/client";
import { companionRPCErrorMessage } from "../rpc/failureTexts";
import { currentSession, type SessionGuard } from "./guard";
import { requireSession, SessionEnded } from "./lifecycle";
import { session, setSession, type SessionState } from "./state";

type OperationName = {
  [Key in keyof SessionState]: Key extends `${infer Name}Saving` | `${infer Name}Submitting` ? Name : never;
}[keyof SessionState];

interface Save<Result> {
  /** Names the state fields: its flag ends in "Saving" or "Submitting", its text in "Error". */
  operation: NonNullable<OperationName>;
  /** Given when the save is refused or fails. */
  refused: Result;
  /** The text for a failure: one key for all, or a function of the failure. */
  failure: string | ((failure: unknown) => string);
  run(context: {
    client: ReturnType<typeof getCompanionClient>;
    accessToken: string;
    guard: SessionGuard;
  }): Promise<Result>;
}

/**
 * What every save of a preference has in common: one at a time, its flag and error text, and silence once the
 * session it belonged to has ended.
 */
export async function save<Result>({ operation, refused, failure, run }: Save<Result>): Promise<Result> {
  const flag = flagOf(operation);
  const errorField = `${operation}Error`;
  const { accessToken } = session();
  if (!accessToken) {
    // Opened without a network, the app shows its data all the same: a tap there must say why it does nothing.
    if (session().authPhase === "offline_with_ticket")
      setSession({ [errorField]: t("errors.local.serverUnavailable") });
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

function flagOf(operation: string): "timeZoneSaving" | "onboardingSubmitting" {
  const submitting = operation === "onboarding" || operation === "minorMode";
  return `${operation}${submitting ? "Submitting" : "Saving"}` as "timeZoneSaving" | "onboardingSubmitting";
}
