import { parseRecord, textOf } from "@/core/shared/json";
import { MAX_RECORDING_BYTES, MAX_RECORDING_SECONDS } from "@/platform/audio.types";
import { fromBase64, toBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";

/** A recording that the server doesn't have yet. Its id is also the id of its attachment and of its message. */
export interface PendingVoice {
  id: string;
  /** Names the voice input where it was recorded. Each input holds at most one recording. */
  scope: string;
  audio: Uint8Array;
  mimeType: string;
  durationMs: number;
}

const MAX_RECORD_BYTES = 3_145_728;
const VALID_ID = /^[A-Za-z0-9_-]{1,128}$/;

const folder = () => `${files.documents}message-attachments/pending-voice/`;
const recordFile = (scope: string) => `${folder()}${encodeURIComponent(scope)}.json`;
const partFile = (id: string) => `${folder()}${id}.part`;
const invalid = () => new Error("invalid_pending_voice");

export async function readPendingVoice(scope: string): Promise<PendingVoice | undefined> {
  const file = recordFile(scope);
  const info = await files.info(file);
  if (!info) return undefined;
  if (info.size > MAX_RECORD_BYTES) throw invalid();
  const record = parseRecord(await files.readText(file));
  if (!record || record.version !== 1 || record.scope !== scope || typeof record.audio !== "string") throw invalid();
  let audio;
  try {
    audio = fromBase64(record.audio);
  } catch {
    throw invalid();
  }
  const { id, mimeType, durationMs } = record as unknown as PendingVoice;
  return checked({ id, scope, audio, mimeType, durationMs });
}

export async function savePendingVoice(record: PendingVoice): Promise<void> {
  checked(record);
  const current = await readPendingVoice(record.scope);
  if (current?.id === record.id) return;
  if (current) throw new Error("pending_voice_exists");
  const part = partFile(record.id);
  try {
    await files.writeText(part, JSON.stringify({ ...record, audio: toBase64(record.audio), version: 1 }));
    await files.move(part, recordFile(record.scope));
  } finally {
    await files.delete(part);
  }
}

export async function removePendingVoice({ scope, id }: Pick<PendingVoice, "scope" | "id">): Promise<void> {
  const current = await readPendingVoice(scope);
  if (current?.id === id) await files.delete(recordFile(scope));
  if (VALID_ID.test(id)) await files.delete(partFile(id));
}

/** Renames the file of a recording that can't be read, so that the voice input can be used again. */
export async function setAsidePendingVoice(scope: string): Promise<void> {
  const file = recordFile(scope);
  if (await files.info(file)) await files.move(file, `${file}.damaged`);
}

/** The server refused the recording's content: it must not be offered again, wherever it was recorded. */
export async function removeRejectedPendingVoice(id: string): Promise<void> {
  if (!VALID_ID.test(id)) return;
  await files.delete(partFile(id));
  for (const name of await files.list(folder())) {
    if (!name.endsWith(".json")) continue;
    const file = files.join(folder(), name);
    const text = await files.readText(file).catch(() => "");
    if (textOf(parseRecord(text)?.id) === id) await files.delete(file);
  }
}

function checked(record: PendingVoice): PendingVoice {
  const { id, audio, mimeType, durationMs } = record;
  const valid =
    typeof id === "string" &&
    VALID_ID.test(id) &&
    audio.length > 0 &&
    audio.length <= MAX_RECORDING_BYTES &&
    (mimeType === "audio/mp4" || mimeType === "audio/wav") &&
    Number.isFinite(durationMs) &&
    durationMs >= 500 &&
    durationMs <= MAX_RECORDING_SECONDS * 1_000;
  if (!valid) throw invalid();
  return record;
}
