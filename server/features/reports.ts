import { randomUUID } from "node:crypto";
import { crc32, gunzipSync } from "node:zlib";
import { Code, ConnectError } from "@connectrpc/connect";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, type Feature } from "../feature";

interface LogTask {
  taskId: string;
  logDate: string;
  /** "uploaded", or what the device reported instead. */
  result?: string;
  archive?: Uint8Array;
}

const logTasks = keptWith((_account: Account) => ({ uploadToken: randomUUID(), tasks: [] as LogTask[] }));

/** Asks the account's device for its log of one day. */
export function requestLog(server: Companion, account: Account, logDate: string): void {
  logTasks(account).tasks.push({ taskId: server.newId(), logDate });
  server.tell(account, { type: "resource_changed", resource: "diagnostic_logs" });
}

/** What has become of each log that was asked for: its text, or what the device said instead. */
export const collectedLogs = (account: Account): string[] =>
  logTasks(account).tasks.map(({ archive, result }) => (archive ? gunzipSync(archive).toString() : (result ?? "")));

/** What the device tells about itself: logs that the support asked for, and texts that the content rules stopped. */
export const reports: Feature = {
  calls: {
    // The report names the rules that matched, never the text. The call log keeps it.
    reportContentModerationRejection: () => ({}),
    getDiagnosticLogTask(_, { account }) {
      const { uploadToken, tasks } = logTasks(account);
      const terminalTaskIds = tasks.filter(({ result }) => result).map(({ taskId }) => taskId);
      return { userId: account.id, uploadToken, task: tasks.find(({ result }) => !result), terminalTaskIds };
    },
    reportDiagnosticLogResult({ taskId, uploadToken, result }, { account }) {
      const task = openTask(account, taskId, uploadToken);
      if (!task) throw new ConnectError("no such open task", Code.FailedPrecondition);
      if (result !== "interrupted") task.result = result;
      return {};
    },
  },
  uploads: {
    "diagnostic-logs"(content, query, { account }) {
      const task = openTask(account, query.get("task_id"), query.get("token"));
      if (!task) return 409;
      const sum = crc32(content).toString(16).padStart(8, "0");
      if (content.length !== Number(query.get("size")) || sum !== query.get("crc32")) return 400;
      Object.assign(task, { result: "uploaded", archive: content });
      return 200;
    },
  },
};

function openTask(account: Account, id: string | null, token: string | null): LogTask | undefined {
  const { uploadToken, tasks } = logTasks(account);
  return tasks.find((task) => token === uploadToken && task.taskId === id && !task.result);
}
