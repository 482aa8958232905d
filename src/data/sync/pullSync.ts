import { getCompanionClient } from "@/core/rpc/client";
import { requireSession, sessionOfToken } from "@/core/sessionGuard";
import { createSerialQueue } from "@/core/shared/async";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { beings, users } from "@/data/database/schema";
import { whenLineIsFree } from "@/data/media/downloadContent";
import { beingStickerCache, phoneStickerCache } from "@/data/media/imageCaches";
import { systemClock } from "@/platform/clock";
import { applySyncPayloads } from "./applyPayload";
import { arrivalNotices, newPhoneMessageIds, type ArrivalNotice } from "./arrivals";
import { missingSyncCollections } from "./collections";
import { companionSyncDiagnostics } from "./diagnostics";
import { deleteLeftOver, storeNewest, useFirstFill } from "./firstFill";
import { fieldText, incoming, payloadFromRealtime, payloadFromRPC, type CompanionSyncPayload } from "./payload";
import { useCompanionSyncProgressStore } from "./progress";
import { enqueueForSession, type SyncRun } from "./queue";
import {
  getAppliedRevision,
  normalizeRevision,
  pullUntilRevision,
  resetAppliedRevision,
  type RevisionValue,
} from "./revision";

/**
 * Pulls what is new, and goes on until the profile and the collections that come as snapshots are there too. `onUsable`
 * is called when an empty device has what its user sees first, though a long history still comes in.
 */
export async function syncCompanion(accessToken: string, onUsable?: () => void): Promise<void> {
  if (!accessToken.trim()) {
    companionSyncDiagnostics.info("manual pull skipped", { reason: "empty_token" });
    return;
  }
  return enqueueForSession(accessToken, "manual_pull", async (run) => {
    const localRevision = await getAppliedRevision();
    if (!(await hasProfile())) {
      // Without a profile, stored rows may belong to another user whose first fill was interrupted.
      companionSyncDiagnostics.info("manual pull into emptied database", { localRevision });
      await companionDatabase.write(async (writer) => {
        await writer.reset();
        requireSession(run.session);
      });
    } else if (localRevision > 0 && (await countBeings()) === 0) {
      companionSyncDiagnostics.info("manual pull repairing empty projection", { localRevision });
      await resetAppliedRevision(run);
    }
    let reached = await pullAndApply(run, onUsable);
    while (!(await isFilled())) {
      const previous = reached;
      reached = await pullAndApply(run);
      if (reached <= previous && !(await isFilled())) throw new Error("sync_collection_initialization_incomplete");
    }
  });
}

/** Pulls after the server has named its latest revision at the start of a connection. */
export async function syncCompanionIfServerAhead(accessToken: string, latestRevision: RevisionValue): Promise<void> {
  if (!accessToken.trim()) {
    companionSyncDiagnostics.info("sync_ready skipped", { reason: "empty_token" });
    return;
  }
  return enqueueForSession(accessToken, "sync_ready", async (run) => {
    const serverRevision = normalizeRevision(latestRevision);
    const [localRevision, localBeingCount] = await Promise.all([getAppliedRevision(), countBeings()]);
    companionSyncDiagnostics.info("sync_ready check", { localRevision, serverRevision, localBeingCount });
    const isEmpty = serverRevision > 0 && localBeingCount === 0;
    if (isEmpty) {
      companionSyncDiagnostics.info("sync_ready repairing empty projection", { localRevision, serverRevision });
      await resetAppliedRevision(run);
    }
    const startRevision = isEmpty ? 0 : localRevision;
    if (serverRevision > startRevision) return reachRevision(run, serverRevision, startRevision);
    await pullAndApply(run);
    companionSyncDiagnostics.info("sync_ready up to date", { localRevision, serverRevision });
  });
}

/** Resolves once the local database has reached the revision that an answer of the server named. */
export function ensureCompanionRevision(accessToken: string, requiredRevision: RevisionValue): Promise<void> {
  const required = normalizeRevision(requiredRevision);
  return enqueueForSession(accessToken, "ui_action", async (run) => {
    const localRevision = await getAppliedRevision();
    if (localRevision >= required) return;
    if (!run.accessToken) throw new Error("sync_credentials_missing");
    await reachRevision(run, required, localRevision);
  });
}

/** Pushed change sets whose turn hasn't come yet. */
interface Waiting {
  accessToken: string;
  generation: number;
  payloads: CompanionSyncPayload[];
  applied: Promise<ArrivalNotice[]>;
}
let waiting: Waiting | undefined;

/**
 * Applies the changes that the server pushed, or pulls if they don't follow what is stored. Change sets that arrive
 * while others are being applied are applied together: the call for the first of them returns the notices of all.
 */
export function applyCompanionRealtimeChanges(accessToken: string, changes: JsonRecord): Promise<ArrivalNotice[]> {
  const payload = payloadFromRealtime(changes);
  const { generation } = sessionOfToken(accessToken.trim());
  if (waiting?.accessToken === accessToken && waiting.generation === generation) {
    waiting.payloads.push(payload);
    return waiting.applied.then(() => []);
  }
  const payloads = [payload];
  const applied = enqueueForSession(accessToken, "realtime_push", (run) => {
    if (waiting?.payloads === payloads) waiting = undefined;
    return applyPushed(run, payloads);
  });
  waiting = { accessToken, generation, payloads, applied };
  return applied;
}

async function applyPushed(run: SyncRun, payloads: CompanionSyncPayload[]): Promise<ArrivalNotice[]> {
  const localRevision = await getAppliedRevision();
  const joining: CompanionSyncPayload[] = [];
  let reached = localRevision;
  let missed = 0;
  for (const payload of payloads) {
    const details = { localRevision: reached, ...companionSyncDiagnostics.payloadStats([payload]) };
    companionSyncDiagnostics.info("realtime received", details);
    if (payload.revision <= reached) {
      companionSyncDiagnostics.info("realtime skipped", details);
    } else if (payload.fromRevision === reached) {
      joining.push(payload);
      reached = payload.revision;
    } else {
      companionSyncDiagnostics.info("realtime gap detected", details);
      missed = Math.max(missed, payload.revision);
    }
  }
  const notices = joining.length > 0 ? await applyJoining(run, joining) : [];
  if (missed > reached) {
    if (run.accessToken) await reachRevision({ ...run, reason: "realtime_gap" }, missed, reached);
    else companionSyncDiagnostics.info("realtime gap pull skipped", { reason: "empty_token" });
  }
  return notices;
}

async function applyJoining(run: SyncRun, payloads: CompanionSyncPayload[]): Promise<ArrivalNotice[]> {
  const newPhoneIds = await newPhoneMessageIds(payloads);
  await applySyncPayloads(run, payloads);
  for (const payload of payloads) fetchStickers(run, payload);
  return arrivalNotices(payloads, newPhoneIds);
}

/** Pulls until the revision is there, showing progress when one pull isn't enough. */
async function reachRevision(run: SyncRun, targetRevision: number, startRevision: number): Promise<void> {
  const reached = await pullUntilRevisionWithProgress(run, targetRevision, startRevision);
  if (reached < targetRevision) throw new Error(`sync_revision_not_reached:${targetRevision}:${reached}`);
}

async function pullUntilRevisionWithProgress(run: SyncRun, targetRevision: number, startRevision: number) {
  const { setState } = useCompanionSyncProgressStore;
  const showProgress = (currentRevision: number) => {
    if (currentRevision < targetRevision) setState({ visible: true, startRevision, currentRevision, targetRevision });
  };
  try {
    return await pullUntilRevision(startRevision, targetRevision, () => pullAndApply(run), showProgress);
  } finally {
    setState({ visible: false });
  }
}

/** One request for everything after the applied revision; returns the revision applied by then. */
async function pullAndApply(run: SyncRun, onUsable?: () => void): Promise<number> {
  const { accessToken, reason } = run;
  const startedAt = systemClock.now();
  const fromRevision = await getAppliedRevision();
  const details = () => ({ reason, fromRevision, durationMs: systemClock.now() - startedAt });
  companionSyncDiagnostics.info("pull start", { reason, fromRevision });
  const pull = async (from: number, initializeCollections: string[] = []) => {
    const request = { lastPulledRevision: BigInt(from), initializeCollections };
    // All sessions share the queue: the next user must not wait for an answer that nobody needs any more.
    const response = await getCompanionClient({ accessToken }).pullSync(request, { signal: run.session.signal });
    companionSyncDiagnostics.info("pull response", {
      ...details(),
      ...companionSyncDiagnostics.responseStats(response),
    });
    requireSession(run.session);
    return payloadFromRPC(response, from);
  };
  try {
    const payload = await pull(fromRevision, await missingSyncCollections());
    const payloads = [payload];
    if (fromRevision === 0) {
      const isFilledAgain = await hasProfile();
      if (await storeNewest(run, payload)) {
        useFirstFill.setState({ isRunning: true });
        onUsable?.();
      }
      if (isFilledAgain) await completeFill(payloads, pull);
    }
    await applySyncPayloads(run, payloads);
    for (const applied of payloads) fetchStickers(run, applied);
    const appliedRevision = await getAppliedRevision();
    companionSyncDiagnostics.info("pull done", { ...details(), ...companionSyncDiagnostics.payloadStats(payloads) });
    return appliedRevision;
  } catch (error) {
    // If the session has ended, that has broken off the pull, and there is no failure to log.
    requireSession(run.session);
    companionSyncDiagnostics.error("pull", error, details());
    throw error;
  } finally {
    useFirstFill.setState({ isRunning: false });
  }
}

/** The server may send an account in steps. Rows that an earlier fill has left are deleted only after the last step. */
async function completeFill(
  payloads: CompanionSyncPayload[],
  pull: (from: number) => Promise<CompanionSyncPayload>,
): Promise<void> {
  for (;;) {
    const { revision } = payloads.at(-1)!;
    const next = await pull(revision);
    if (next.revision <= revision) break;
    payloads.push(next);
  }
  await deleteLeftOver(payloads);
}

const inTurn = createSerialQueue<"sticker">();

/**
 * Downloads the images of new stickers before they are shown. One that fails is downloaded when it is shown. They come
 * one after another, and only while nothing else is being downloaded: a first fill brings hundreds, and a photo that
 * the user opens is more urgent.
 */
function fetchStickers(run: SyncRun, payload: CompanionSyncPayload): void {
  const fetchOne = async (cache: typeof phoneStickerCache, id: string) => {
    await whenLineIsFree();
    requireSession(run.session);
    await cache.materialize(run.accessToken, id);
  };
  const fetchAll = (cache: typeof phoneStickerCache, stickers: JsonRecord[]) => {
    for (const sticker of stickers) {
      inTurn("sticker", () => fetchOne(cache, fieldText(sticker, "id"))).catch(() => undefined);
    }
  };
  fetchAll(phoneStickerCache, incoming(payload.phoneStickers));
  fetchAll(beingStickerCache, incoming(payload.beingStickers));
}

async function isFilled(): Promise<boolean> {
  return (await missingSyncCollections()).length === 0 && (await hasProfile());
}

async function hasProfile(): Promise<boolean> {
  return (await companionDatabase.db.$count(users)) > 0;
}

function countBeings(): Promise<number> {
  return companionDatabase.db.$count(beings);
}
