import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { DatabaseSync } from "node:sqlite";
import { create } from "@bufbuild/protobuf";
import { PullSyncResponseSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import { currentSession } from "@/core/sessionGuard";
import { companionDatabase } from "@/data/database";
import { migrate } from "@/data/database/migrations";
import { applySyncPayloads } from "./applyPayload";
import { payloadFromRPC } from "./payload";

const MESSAGES = 50_000;
const ROUNDS = 10;

const records = Array.from({ length: MESSAGES }, (_, index) => ({
  id: String(1_000_000 + index),
  client_message_id: `00000000-0000-4000-8000-${String(index).padStart(12, "0")}`,
  being_id: String(index % 20),
  chat_id: String(index % 500),
  role: index % 2 ? "assistant" : "user",
  text: `Message ${index}. `.repeat(8),
  model_display_name: "",
  caption_error_code: "",
  caption_request_id: "",
  asr_error_code: "",
  asr_request_id: "",
  thinking: "",
  thinking_duration_ms: 0,
  recall_count: index % 5,
  memory_level: "off",
  attachments_json: "[]",
  created_at: 1_700_000_000_000 + index,
}));

/** A pull of 50,000 messages into an empty database, against SQLite writing the same rows from a prepared statement. */
export default async function bench(): Promise<void> {
  const createdJson = records.map((record) => JSON.stringify(record));
  const response = create(PullSyncResponseSchema, { messages: { createdJson }, timestamp: 1n });
  const run = { accessToken: "", reason: "manual_pull", session: currentSession() } as const;
  const { info } = console;
  console.info = () => undefined;
  const pulls: number[] = [];
  const writes: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await companionDatabase.write((writer) => writer.reset());
    pulls.push(await duration(() => applySyncPayloads(run, [payloadFromRPC(response, 0)])));
    writes.push(await writePrepared());
  }
  console.info = info;
  await companionDatabase.close();
  const ratio = Math.min(...pulls) / Math.min(...writes);
  console.log(`bench pull-50000-messages ${ratio.toFixed(2)} budget 1.5`);
}

async function writePrepared(): Promise<number> {
  const folder = mkdtempSync(join(tmpdir(), "ostrel-bench-"));
  const database = new DatabaseSync(join(folder, "prepared"));
  database.exec("pragma journal_mode = wal; pragma synchronous = normal");
  await migrate({
    all: async (sql) => (sql.includes("pragma") ? [[0, 0]] : []),
    run: async () => undefined,
    exec: async (sql) => database.exec(sql),
    close: async () => database.close(),
  });
  const columns = Object.keys(records[0]!);
  const rows = records.map((record) => Object.values(record));
  const insert = database.prepare(
    `insert into messages (${columns.join(", ")}) values (${columns.map(() => "?").join(", ")})`,
  );
  const milliseconds = await duration(async () => {
    database.exec("begin");
    for (const row of rows) insert.run(...row);
    database.exec("commit");
  });
  database.close();
  rmSync(folder, { recursive: true });
  return milliseconds;
}

async function duration(job: () => Promise<void>): Promise<number> {
  const startedAt = performance.now();
  await job();
  return performance.now() - startedAt;
}
