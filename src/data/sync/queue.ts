import { requireSession, SessionEnded, sessionOfToken, type SessionGuard } from "@/core/sessionGuard";
import { createSerialQueue } from "@/core/shared/async";
import { systemClock } from "@/platform/clock";
import { companionSyncDiagnostics } from "./diagnostics";

type SyncReason =
  "manual_pull" | "sync_ready" | "ui_action" | "realtime_push" | "realtime_gap" | "local_reset" | "social";

const enqueue = createSerialQueue<"sync">();

/**
 * Runs sync jobs one at a time, so that server changes are never applied side by side. A job must not wait for another
 * queued job, such as `ensureCompanionRevision`: it would wait for itself.
 */
export function enqueueCompanionSync<Result>(reason: SyncReason, job: () => Promise<Result>): Promise<Result> {
  const queuedAt = systemClock.now();
  companionSyncDiagnostics.info("queued", { reason });
  return enqueue("sync", async () => {
    const startedAt = systemClock.now();
    companionSyncDiagnostics.info("queue start", { reason, waitMs: startedAt - queuedAt });
    try {
      const result = await job();
      companionSyncDiagnostics.info("queue done", { reason, durationMs: systemClock.now() - startedAt });
      return result;
    } catch (error) {
      const details = { reason, durationMs: systemClock.now() - startedAt };
      if (!(error instanceof SessionEnded)) companionSyncDiagnostics.error("queue", error, details);
      throw error;
    }
  });
}

/**
 * What a job runs for. The job may start long after its session has ended, when the database belongs to another user.
 */
export interface SyncRun {
  accessToken: string;
  reason: SyncReason;
  session: SessionGuard;
}

export function enqueueForSession<Result>(
  accessToken: string,
  reason: SyncReason,
  job: (run: SyncRun) => Promise<Result>,
): Promise<Result> {
  const token = accessToken.trim();
  const run = { accessToken: token, reason, session: sessionOfToken(token) };
  return enqueueCompanionSync(reason, async () => {
    requireSession(run.session);
    return job(run);
  });
}
