import { Code, ConnectError } from "@connectrpc/connect";
import type { CompanionClient } from "@/core/rpc/client";
import { currentSession } from "@/core/sessionGuard";
import { PATIENCE_MS, withDeadline } from "@/core/shared/deadline";
import { session } from "../state";
import { serverClient } from "./connection";

export type Answer<Data> =
  | { kind: "answered"; data: Data }
  | { kind: "failed"; failure: unknown }
  /** The user has signed out meanwhile, so neither an answer nor a failure may be shown. */
  | { kind: "ended" };

/**
 * Makes a call to the server. Never rejects, and always settles in time: with an answer, a failure, or the session's
 * end.
 */
export async function askServer<Data>(
  ask: (client: CompanionClient) => Promise<Data>,
  deadlineMs = PATIENCE_MS,
): Promise<Answer<Data>> {
  if (session().authPhase === "logged_out") return { kind: "ended" };
  const guard = currentSession();
  try {
    const failure = new ConnectError("no answer", Code.Unavailable);
    const data = await withDeadline(deadlineMs, () => ask(serverClient(deadlineMs)), { failure });
    return guard.holds() ? { kind: "answered", data } : { kind: "ended" };
  } catch (failure) {
    return guard.holds() ? { kind: "failed", failure } : { kind: "ended" };
  }
}
