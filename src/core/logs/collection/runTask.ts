/*
 * Drives a task through files on disk and a saved state, which together tell the next run where to
 * resume. `copyLog` and `compress` each build a ".part" file and move it to its final name as
 * their last step, so a file under a final name is complete. Failures travel as error messages,
 * which `runCollectionTask` turns into a stored outcome for `report`. A run cancelled while
 * copying or compressing returns false and stores no outcome, so the task stays open.
 */
import { Code, ConnectError } from "@connectrpc/connect";
import { getCompanionClient } from "@/core/rpc/client";
import { buildContentURL } from "@/core/rpc/serverAddress";
import { files } from "@/platform/files";
import { copyDiagnosticLog } from "../fileLogs";
import { LOG_FILE_MAX_BYTES } from "../fileLogWriter";
import type { CollectionTask } from "./collectionRunner";
import { compressionOpportunity } from "./compressionOpportunity";
import { gzipSnapshot, type Archive } from "./gzipSnapshot";
import { filesOf, loadState, removeTask, saveState, type CollectionState, type Outcome } from "./taskStorage";

const FREE_SPACE_MARGIN = 16_777_216;
/** Failures that are reported under their own code. Any other failure gets the code of the step that failed. */
const NAMED_FAILURES = ["size_exceeded", "disk_full", "read_failed"];

interface Run {
  task: CollectionTask;
  accessToken(): string;
  signal: AbortSignal;
}

/**
 * Copies one day's log, compresses and uploads it, or reports why it can't. If the app is killed, the next run
 * continues with the interrupted step. Returns true when the server needs nothing more for this task.
 */
export async function runCollectionTask(run: Run): Promise<boolean> {
  const { task, signal } = run;
  const paths = filesOf(task);
  const state = await loadState(task);
  const enter = (stage: CollectionState["stage"]) => saveState(task, Object.assign(state, { stage }));
  if (signal.aborted) return false;
  // A stored outcome means that only the report is still owed, so the log isn't copied or
  // compressed again.
  if (state.result) return report(run, state, state.result);

  let failureCode = "copy_failed";
  try {
    await enter("copy");
    await compressionOpportunity(signal);
    await files.makeFolder(paths.folder);
    // The archive counts only with a saved size that matches. If the app stops between the move in
    // `compress` and the save below, `state.archive` is missing and the archive is built again.
    const isCompressed = state.archive && (await files.info(paths.archive))?.size === state.archive.size;
    if (!isCompressed) {
      if (!(await files.info(paths.snapshot))) await copyLog(run);
      failureCode = "compression_failed";
      await enter("compress");
      state.archive = await compress(run);
      await saveState(task, state);
      // Deleted only after the archive's size and checksum are saved: until then, a restart needs
      // the snapshot to compress again.
      await files.delete(paths.snapshot);
    }
  } catch (failure) {
    const code = failure instanceof Error ? failure.message : "";
    // File logs start a little later than the app. The task stays open, and the app tries again.
    if (signal.aborted || code === "log_export_not_ready") return false;
    const named = NAMED_FAILURES.includes(code) ? code : failureCode;
    state.result =
      code === "log_export_no_today"
        ? { result: "not_found" }
        : { result: "failed", failureCode: named, failureMessage: named };
    await saveState(task, state);
    return report(run, state, state.result);
  }

  if (signal.aborted || !state.archive) return false;
  await enter("upload");
  // A rejected upload becomes status 0 and ends in the "interrupted" report. That outcome isn't
  // put into `state.result`, so the next run uploads the kept archive instead of stopping at the
  // stored outcome.
  const status = await upload(run, state.archive).catch(() => 0);
  if (signal.aborted || [202, 401, 403].includes(status)) return false;
  if (status === 200) await removeTask(task);
  if (status === 200 || status === 409) return true;
  return report(run, state, { result: "interrupted" });
}

function copyLog({ task, signal }: Run): Promise<void> {
  const { copying, snapshot } = filesOf(task);
  const requireWanted = () => {
    if (signal.aborted) throw new Error("cancelled");
  };
  return copyDiagnosticLog(task.logDate, async (log) => {
    requireWanted();
    const size = (await files.info(log))?.size ?? 0;
    if (size > LOG_FILE_MAX_BYTES) throw new Error("size_exceeded");
    // The snapshot and the archive lie side by side until compression is done, hence twice the
    // size. A log of 100,000,000 bytes needs 216,777,216 free bytes.
    if ((await files.freeSpace()) < 2 * size + FREE_SPACE_MARGIN) throw new Error("disk_full");
    await files.delete(copying);
    await files.copy(log, copying);
    requireWanted();
    if ((await files.info(copying))?.size !== size) throw new Error("copy_failed");
    await files.move(copying, snapshot);
  });
}

async function compress({ task, signal }: Run): Promise<Archive> {
  const { snapshot, compressing, archive } = filesOf(task);
  const size = (await files.info(snapshot))?.size ?? 0;
  if (size > LOG_FILE_MAX_BYTES) throw new Error("size_exceeded");
  await files.delete(compressing);
  const from = await files.open(snapshot);
  // The `finally` below doesn't cover this step yet, so the first handle is closed here if the
  // second can't be opened.
  const to = await files.open(compressing).catch(async (failure) => {
    await from.close();
    throw failure;
  });
  let readTo = 0;
  let writtenTo = 0;
  let result: Archive;
  try {
    result = await gzipSnapshot({
      size,
      async read(count) {
        // Gives read errors a code from `NAMED_FAILURES`. Errors from writing keep their own
        // message and are reported as "compression_failed" unless that message is a named code.
        const bytes = await from.read(readTo, count).catch(() => {
          throw new Error("read_failed");
        });
        readTo += bytes.length;
        return bytes;
      },
      async write(bytes) {
        await to.write(writtenTo, bytes);
        writtenTo += bytes.length;
      },
      wait: () => compressionOpportunity(signal),
    });
  } finally {
    // Waits for both closes before the move, and a failing close neither replaces the original
    // error nor keeps the other handle open.
    await Promise.allSettled([from.close(), to.close()]);
  }
  if (signal.aborted) throw new Error("cancelled");
  await files.move(compressing, archive);
  return result;
}

async function upload({ task, accessToken, signal }: Run, { size, crc32 }: Archive): Promise<number> {
  // Never log this address: anyone who reads the token in it can upload.
  const address = buildContentURL("diagnostic-logs", {
    date: task.logDate,
    task_id: task.taskId,
    token: task.uploadToken,
    size: String(size),
    crc32,
  });
  const headers = {
    Authorization: `Bearer ${accessToken()}`,
    "Content-Type": "application/gzip",
    "ngrok-skip-browser-warning": "1",
  };
  return (await files.upload(filesOf(task).archive, address, { headers, signal })).status;
}

async function report(
  { task, accessToken, signal }: Run,
  state: CollectionState,
  outcome: Outcome | { result: "interrupted" },
): Promise<boolean> {
  if (signal.aborted) return false;
  await saveState(task, Object.assign(state, { stage: "report" }));
  const { logDate, taskId, uploadToken } = task;
  const client = getCompanionClient({ accessToken: accessToken() });
  try {
    await client.reportDiagnosticLogResult({ logDate, taskId, uploadToken, ...outcome });
  } catch (failure) {
    // With this code the server's refusal counts as final. After any other error the task stays
    // open, and a stored outcome is reported again by the next run.
    return ConnectError.from(failure).code === Code.FailedPrecondition;
  }
  if (signal.aborted) return false;
  // The archive is ready, and only the upload is tried again. Not at once, since it may break off the same way.
  if (outcome.result === "interrupted") return false;
  await removeTask(task);
  return true;
}
