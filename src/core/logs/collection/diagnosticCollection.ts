import { getCompanionClient } from "@/core/rpc/client";
import type { GetDiagnosticLogTaskResponse } from "@/core/rpc/gen/companion/v1/companion_pb";
import { createSerialQueue } from "@/core/shared/async";
import { appState } from "@/platform/appState";
import { systemClock, type Timer } from "@/platform/clock";
import { files } from "@/platform/files";
import { CollectionRunner, type CollectionTask } from "./collectionRunner";
import { runCollectionTask } from "./runTask";
import { folderName, nameOf, removeTask, userFolder } from "./taskStorage";

const ASK_AGAIN_MS = 30_000;
const KEPT_MS = 6 * 24 * 60 * 60_000;
/** The server's days begin and end in UTC+8. */
const SERVER_ZONE_MS = 8 * 60 * 60_000;

/** Tasks of two sessions may use the same folders, so they run one after the other. */
const inTurn = createSerialQueue<"collection">();

export interface DiagnosticCollection {
  /** Asks the server whether it wants a log. `newRound`, after a connection or a return, lets the server ask again. */
  trigger(newRound: boolean): void;
  dispose(): void;
}

/** `accessToken` is called for each request: an upload can take longer than a token is valid. */
export function createDiagnosticCollection(accessToken: () => string): DiagnosticCollection {
  let isQueryWanted = false;
  let isNewRound = false;
  let isQuerying = false;
  let isDisposed = false;
  let isCompleted = false;
  let isInFlight = false;
  /** Name of the task that was finished last. */
  let settled = "";
  let askingAgain: Timer | undefined;

  function askAgainLater(): void {
    systemClock.clearTimeout(askingAgain);
    askingAgain = systemClock.setTimeout(() => appState.isActive() && trigger(false), ASK_AGAIN_MS);
  }

  const runner = new CollectionRunner(
    (task, signal) =>
      inTurn("collection", async () => {
        if (signal.aborted || isDisposed) return;
        isInFlight = true;
        if (!(await runCollectionTask({ task, accessToken, signal }))) return;
        isCompleted = true;
        settled = nameOf(task);
      }),
    () => {
      if (isDisposed) return;
      if (isCompleted) {
        isCompleted = false;
        isInFlight = false;
        trigger(false);
      } else if (isInFlight) {
        isInFlight = false;
        askAgainLater();
      }
    },
  );

  function trigger(newRound: boolean): void {
    if (isDisposed) return;
    isQueryWanted = true;
    isNewRound ||= newRound;
    if (!isQuerying) void query();
  }

  async function query(): Promise<void> {
    isQuerying = true;
    try {
      while (isQueryWanted && !isDisposed) {
        const newRound = isNewRound;
        isQueryWanted = false;
        isNewRound = false;
        const answer = await getCompanionClient({ accessToken: accessToken() }).getDiagnosticLogTask({
          newRound,
          supportsTaskIds: true,
        });
        if (isDisposed) return;
        const task = openTask(answer);
        if (!task) isInFlight = false;
        await removeStaleTasks(answer);
        // If the server offers the finished task again, running it at once would repeat the upload without end.
        const isRepeated = task && nameOf(task) === settled;
        settled = "";
        if (isRepeated) askAgainLater();
        else runner.accept(task);
      }
    } catch {
      // The app asks again after the next connection, return to the foreground or notice from the server.
    } finally {
      isQuerying = false;
    }
  }

  const stopFollowingApp = appState.subscribe((active) => active && trigger(true));
  return {
    trigger,
    dispose() {
      isDisposed = true;
      systemClock.clearTimeout(askingAgain);
      stopFollowingApp();
      runner.accept(undefined);
    },
  };
}

function openTask(answer: GetDiagnosticLogTaskResponse): CollectionTask | undefined {
  const { task, terminalTaskIds, terminalDates, userId, uploadToken } = answer;
  if (!task) return undefined;
  const { taskId, logDate } = task;
  const isOver = taskId ? terminalTaskIds.includes(taskId) : terminalDates.includes(logDate);
  return isOver ? undefined : { userId, uploadToken, taskId, logDate };
}

async function removeStaleTasks({ userId, terminalDates, terminalTaskIds }: GetDiagnosticLogTaskResponse) {
  const cutoff = new Date(systemClock.now() + SERVER_ZONE_MS - KEPT_MS).toISOString().slice(0, 10);
  const over = new Set([...terminalDates, ...terminalTaskIds].map(folderName));
  for (const folder of await files.list(userFolder(userId))) {
    const date = /\d{4}-\d{2}-\d{2}$/.exec(folder)?.[0];
    if (!date || (date >= cutoff && !over.has(folder))) continue;
    const taskId = decodeURIComponent(folder);
    inTurn("collection", () => removeTask({ userId, taskId, logDate: date })).catch(() => undefined);
  }
}
