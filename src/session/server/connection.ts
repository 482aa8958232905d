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

/** Between two looks for the server that nobody has asked for. */
const LONGEST_WAIT_MS = 30_000;

const unreachable = () => new ConnectError("no server", Code.Unavailable);

/** Whoever asks while the session is being renewed waits for it; whoever asks while nobody does that begins it. */
export async function requireToken(guard: SessionGuard): Promise<string> {
  if (guard.holds() && !session().accessToken) await refreshAuthSession();
  if (!guard.holds()) throw new ConnectError("session_ended", Code.Aborted);
  const { accessToken } = session();
  if (!accessToken) throw unreachable();
  return accessToken;
}

/**
 * The server, as this session's user asks it. Every call ends, and the wait for a session that is being renewed is part
 * of its time. Made anew for each job, it never speaks for the next user.
 */
export function serverClient(patienceMs?: number): CompanionClient {
  const guard = currentSession();
  return getCompanionClient({ accessToken: () => requireToken(guard), patienceMs });
}

/** For what goes over the live connection: settles once that stands, and fails when it truly can't be made. */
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
      // The content rules come with the first word: without them no text may leave.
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

/** An open app without the server looks for it by itself, ever more rarely, and at once when its user returns. */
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
