import { Code, ConnectError } from "@connectrpc/connect";
import { getCompanionClient, type CompanionClient } from "@/core/rpc/client";
import { currentSession, type SessionGuard } from "@/core/sessionGuard";
import { useClientSettings } from "@/core/settings/clientSettings";
import { PATIENCE_MS, withDeadline } from "@/core/shared/deadline";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { createRetry } from "@/data/realtime/retry";
import { appState } from "@/platform/appState";
import { refreshAuthSession } from "../signIn/restore";
import { session } from "../state";

/** The longest pause between two automatic attempts to reach the server. */
const LONGEST_WAIT_MS = 30_000;

const unreachable = () => new ConnectError("no server", Code.Unavailable);

/**
 * Returns the session's access token. Without one, waits for the session to be renewed, and starts that if it isn't
 * running.
 */
export async function requireToken(guard: SessionGuard): Promise<string> {
  if (guard.holds() && !session().accessToken) await refreshAuthSession();
  if (!guard.holds()) throw new ConnectError("session_ended", Code.Aborted);
  const { accessToken } = session();
  if (!accessToken) throw unreachable();
  return accessToken;
}

/**
 * A client for the current session's calls. Every call ends in time, including the wait for a session that is being
 * renewed. Each job needs a new client: after the session's end its calls fail, so that none is made for the next user.
 */
export function serverClient(patienceMs?: number): CompanionClient {
  const guard = currentSession();
  return getCompanionClient({ accessToken: () => requireToken(guard), patienceMs });
}

/** Resolves once messages can be sent over the live connection; rejects when it can't be opened. */
export async function requireConnection(): Promise<void> {
  const guard = currentSession();
  await withDeadline(
    PATIENCE_MS,
    async (signal) => {
      await requireToken(guard);
      await connected(signal);
    },
    { failure: unreachable() },
  );
}

function connected(signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
    let hasTried = false;
    const stops = [useCompanionRealtimeStore.subscribe(look), useClientSettings.subscribe(look)];
    const stop = () => stops.forEach((end) => end());
    signal.addEventListener("abort", stop);
    look();

    function look(): void {
      const { connectionState } = useCompanionRealtimeStore.getState();
      // The content rules arrive just after the connection opens, and no text may be sent without them.
      const isReady = connectionState === "connected" && useClientSettings.getState().ready;
      if (connectionState === "connecting") hasTried = true;
      const hasFailed = hasTried && connectionState === "closed";
      if (!isReady && !hasFailed) return;
      stop();
      if (isReady) resolve();
      else reject(unreachable());
    }
  });
}

/**
 * While the server can't be reached, the app tries again by itself: at growing intervals, and at once when the user
 * returns to the app.
 */
export function keepLookingForServer(): () => void {
  const again = createRetry(async () => {
    if (appState.isActive()) await refreshAuthSession();
    if (session().authPhase === "offline_with_ticket") throw unreachable();
  }, LONGEST_WAIT_MS);
  const stopFollowing = appState.subscribe((active) => {
    if (!active) return;
    void refreshAuthSession();
    again.reset();
    again.later();
  });
  again.later();
  return () => {
    stopFollowing();
    again.reset();
  };
}
