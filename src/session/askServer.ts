import { Code, ConnectError } from "@connectrpc/connect";
import { getCompanionClient, type CompanionClient } from "@/core/rpc/client";
import { currentSession } from "@/core/sessionGuard";
import { PATIENCE_MS, withDeadline } from "@/core/shared/deadline";
import { session } from "./state";

export type Answer<Data> =
  | { kind: "answered"; data: Data }
  | { kind: "failed"; failure: unknown }
  /** The user has signed out meanwhile: nothing of this may show. */
  | { kind: "ended" };

/**
 * The way to ask the server for something, or for a change. It asks with the session's newest token, never fails and
 * always ends: an answer, a failure, or silence. The store's forms, which keep their error texts, use `save` instead.
 */
export async function askServer<Data>(
  ask: (client: CompanionClient) => Promise<Data>,
  deadlineMs = PATIENCE_MS,
): Promise<Answer<Data>> {
  const { accessToken, authPhase } = session();
  if (authPhase === "logged_out") return { kind: "ended" };
  const guard = currentSession();
  try {
    const unavailable = new ConnectError("no answer", Code.Unavailable);
    if (!accessToken) throw unavailable;
    const client = getCompanionClient({ accessToken, patienceMs: deadlineMs });
    const data = await withDeadline(deadlineMs, () => ask(client), { failure: unavailable });
    return guard.holds() ? { kind: "answered", data } : { kind: "ended" };
  } catch (failure) {
    return guard.holds() ? { kind: "failed", failure } : { kind: "ended" };
  }
}
