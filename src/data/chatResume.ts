/*
 * Keeps one user's last place, and the reading position of each reported private chat, in the
 * key-value storage. Reports collect in `queue`; once they pause, a flush loads the stored
 * snapshot, folds the entries in and writes it back. Loads answer from `remembered` if it fits the
 * user, and otherwise read the storage, where they also move data over from the retired key. A
 * clear raises `generation`, which loads and writes compare with its value at their start before
 * they store or remember a result.
 */
import { eq } from "drizzle-orm";
import { isAllowedInMode } from "@/core/minorModeRule";
import { createSerialQueue } from "@/core/shared/async";
import { isRecord, parseJson, textOf, type JsonRecord } from "@/core/shared/json";
import { systemClock, type Timer } from "@/platform/clock";
import { keyValue } from "@/platform/keyValue";
import { companionDatabase } from "./database";
import { beings, chats } from "./database/schema";

/** A reading position in one chat: at the newest message, or at a message further up. */
export type ChatPosition =
  | { kind: "latest" }
  | {
      kind: "anchor";
      messageId: string;
      newestMessageId: string;
      offsetY: number;
      offsetWithinMessage?: number;
    };

type Place =
  { kind: "phone" } | { kind: "home"; beingId: string } | { kind: "private"; beingId: string; chatId: string };

interface ChatResumeSnapshot {
  version: 2;
  userId: string;
  target: Place;
  /**
   * Keyed by chat id. Positions stay when the user moves on, so returning to an earlier chat finds
   * its own.
   */
  positions: Record<string, ChatPosition>;
}

/** The user's place in the app, with the reading position for a private chat. Screens report it; a load returns it. */
export interface ChatResumeEntry {
  version: 2;
  userId: string;
  target: Exclude<Place, { kind: "private" }> | (Extract<Place, { kind: "private" }> & { position: ChatPosition });
}

const KEY = "ostrel_app_chat_resume_v2";
const RETIRED_KEY = "ostrel_app_chat_resume_v1";
const WRITE_DELAY_MS = 250;

/**
 * `null` means that nothing has been loaded yet. A `snapshot` of `null` inside means that the user
 * has nothing stored, which spares another read.
 */
let remembered: { userId: string; snapshot: ChatResumeSnapshot | null } | null = null;
let queue: ChatResumeEntry[] = [];
let writeTimer: Timer | null = null;
/** Raised by each clear: a write begun before it must not bring the old place back. */
let generation = 0;
/**
 * Two lanes are needed: a flush waits for storage jobs while it runs. In a single lane those jobs
 * would wait behind the flush, and neither would finish.
 */
const enqueue = createSerialQueue<"storage" | "flush">();

export function queueChatResumeSnapshot(entry: ChatResumeEntry): void {
  // A report from another user discards the remembered state and the unwritten entries of the
  // previous one.
  if (remembered && remembered.userId !== entry.userId) {
    remembered = null;
    queue = [];
  }
  queue.push(entry);
  // Loads answered from memory see the new place at once, before it is written.
  if (remembered?.snapshot) remembered.snapshot = withEntry(remembered.snapshot, entry);
  // Each report restarts the delay: reports at 0, 100 and 200 ms lead to one flush at 450 ms.
  if (writeTimer) systemClock.clearTimeout(writeTimer);
  writeTimer = systemClock.setTimeout(() => {
    writeTimer = null;
    // The entries stay in memory, so the user's next write carries them too.
    flushChatResumeSnapshot().catch(() => undefined);
  }, WRITE_DELAY_MS);
}

/** Writes run one after another, so that a slow earlier one doesn't overwrite a newer place. */
export const flushChatResumeSnapshot = (): Promise<void> => enqueue("flush", writeQueued);

async function writeQueued(): Promise<void> {
  const newest = queue.at(-1);
  if (!newest) return;
  const begun = generation;
  const { userId } = newest;
  const entries = queue.filter((entry) => entry.userId === userId);
  // Emptied before the first `await`, so that reports arriving during the load are kept for the
  // next flush.
  queue = [];
  const stored = await loadSnapshot(userId);
  if (begun !== generation) return;
  // The key holds a single snapshot. If it belongs to another user, `stored` is `null` and the
  // write below replaces it, positions included.
  const start = stored ?? { version: 2, userId, target: placeOf(newest), positions: {} };
  const snapshot = entries.reduce(withEntry, start);
  // A load for another user may have finished meanwhile; what it remembered is left alone.
  if (!remembered || remembered.userId === userId) remembered = { userId, snapshot };
  await enqueue("storage", async () => {
    // Compared again when the job's turn comes, since a clear may have happened while it waited.
    if (begun === generation) await keyValue.set(KEY, JSON.stringify(snapshot));
  });
}

/** The user's last place. Without a user id, returns the stored place, whichever user it belongs to. */
export async function loadChatResumeSnapshot(userId?: string): Promise<ChatResumeEntry | null> {
  const snapshot = await loadSnapshot(userId);
  if (!snapshot) return null;
  const { target, positions } = snapshot;
  const entry = { version: 2, userId: snapshot.userId } as const;
  if (target.kind !== "private") return { ...entry, target };
  return { ...entry, target: { ...target, position: positions[target.chatId] ?? { kind: "latest" } } };
}

export async function loadChatScrollPosition(userId: string, chatId: string): Promise<ChatPosition | null> {
  // Unlike `loadChatResumeSnapshot`, which falls back to "latest", this tells an unknown position
  // apart by returning `null`.
  return (await loadSnapshot(userId))?.positions[chatId] ?? null;
}

/** Whether the place still exists on this device and is allowed in the current mode. */
export async function isChatResumeSnapshotAvailable(
  { target }: ChatResumeEntry,
  minorModeEnabled: boolean,
): Promise<boolean> {
  if (target.kind === "phone") return !minorModeEnabled;
  try {
    const { db } = companionDatabase;
    const [being] = await db
      .select({ sourceType: beings.sourceType })
      .from(beings)
      .where(eq(beings.id, target.beingId));
    if (!being || !isAllowedInMode(being.sourceType, minorModeEnabled)) return false;
    if (target.kind === "home") return true;
    const [chat] = await db.select({ beingId: chats.beingId }).from(chats).where(eq(chats.id, target.chatId));
    // The chat must still belong to the same being; a deleted chat gives `undefined` and so
    // `false`.
    return chat?.beingId === target.beingId;
  } catch {
    return false;
  }
}

export async function clearChatResumeSnapshot(): Promise<void> {
  // Raised before any waiting, so that work already under way fails its comparison. The removal
  // below then queues behind a storage write that has already started and deletes what it leaves.
  generation++;
  remembered = null;
  queue = [];
  if (writeTimer) systemClock.clearTimeout(writeTimer);
  writeTimer = null;
  await enqueue("storage", async () => {
    await Promise.all([keyValue.remove(KEY), keyValue.remove(RETIRED_KEY)]);
  });
}

async function loadSnapshot(userId?: string): Promise<ChatResumeSnapshot | null> {
  if (remembered && (!userId || remembered.userId === userId)) return remembered.snapshot;
  const begun = generation;
  const stored = await enqueue("storage", async () => {
    const current = readSnapshot(parseJson(await keyValue.get(KEY)), userId);
    if (current) return current;
    const migrated = migrateSnapshot(parseJson(await keyValue.get(RETIRED_KEY)), userId);
    if (migrated && begun === generation) {
      // The new key is written before the old one is removed, so a failed write leaves the old
      // data for another try.
      await keyValue.set(KEY, JSON.stringify(migrated));
      await keyValue.remove(RETIRED_KEY);
    }
    return migrated;
  });
  if (begun !== generation) return null;
  const owner = userId ?? stored?.userId;
  // Reports that wait in the queue are newer than the storage, so they are folded in before the
  // result is remembered.
  const snapshot = stored && queue.filter((entry) => entry.userId === stored.userId).reduce(withEntry, stored);
  if (owner) remembered = { userId: owner, snapshot };
  return snapshot;
}

/**
 * Returns a new snapshot and leaves the given one unchanged. With a position stored for chat "10",
 * a "home" entry changes only the target; a private entry for "11" also adds its position beside
 * that of "10".
 */
function withEntry(snapshot: ChatResumeSnapshot, entry: ChatResumeEntry): ChatResumeSnapshot {
  const { target } = entry;
  const positions =
    target.kind === "private" ? { ...snapshot.positions, [target.chatId]: target.position } : snapshot.positions;
  return { ...snapshot, target: placeOf(entry), positions };
}

function placeOf({ target }: ChatResumeEntry): Place {
  if (target.kind !== "private") return target;
  return { kind: "private", beingId: target.beingId, chatId: target.chatId };
}

/**
 * An unusable target voids the whole snapshot, while an unusable position costs only its own chat.
 */
function readSnapshot(value: unknown, userId?: string): ChatResumeSnapshot | null {
  if (!isRecord(value) || value.version !== 2 || !isOwnedBy(value, userId)) return null;
  const target = readPlace(value.target);
  if (!target) return null;
  const positions: Record<string, ChatPosition> = {};
  for (const [chatId, stored] of Object.entries(isRecord(value.positions) ? value.positions : {})) {
    const position = readPosition(stored);
    if (chatId && position) positions[chatId] = position;
  }
  return { version: 2, userId: textOf(value.userId), target, positions };
}

function migrateSnapshot(value: unknown, userId?: string): ChatResumeSnapshot | null {
  if (!isRecord(value) || value.version !== 1 || !isOwnedBy(value, userId)) return null;
  const target = readPlace(value.target);
  if (!target || target.kind === "phone") return null;
  // Version 1 kept the position inside the target, and only for that one chat; here it moves into
  // `positions`.
  const position = target.kind === "private" && isRecord(value.target) ? readPosition(value.target.position) : null;
  const positions = target.kind === "private" && position ? { [target.chatId]: position } : {};
  return { version: 2, userId: textOf(value.userId), target, positions };
}

function isOwnedBy(record: JsonRecord, userId?: string): boolean {
  const owner = textOf(record.userId);
  // A record without an owner is refused even when the caller names no user.
  return owner !== "" && (!userId || owner === userId);
}

function readPlace(value: unknown): Place | null {
  if (!isRecord(value)) return null;
  const beingId = textOf(value.beingId);
  const chatId = textOf(value.chatId);
  if (value.kind === "phone") return { kind: "phone" };
  if (value.kind === "home" && beingId) return { kind: "home", beingId };
  if (value.kind === "private" && beingId && chatId) return { kind: "private", beingId, chatId };
  return null;
}

function readPosition(value: unknown): ChatPosition | null {
  if (!isRecord(value)) return null;
  if (value.kind === "latest") return { kind: "latest" };
  const { messageId, newestMessageId, offsetY, offsetWithinMessage } = value;
  if (value.kind !== "anchor" || typeof messageId !== "string" || typeof newestMessageId !== "string") return null;
  if (!messageId || !newestMessageId || !isFiniteNumber(offsetY) || offsetY < 0) return null;
  const anchor = { kind: "anchor", messageId, newestMessageId, offsetY } as const;
  // A bad `offsetWithinMessage` is left out and the anchor still counts, whereas a missing id or a
  // negative `offsetY` rejects the position.
  return isFiniteNumber(offsetWithinMessage) ? { ...anchor, offsetWithinMessage } : anchor;
}

function isFiniteNumber(value: unknown): value is number {
  // `Number.isFinite` doesn't convert its argument, so a stored "40" in quotes is refused.
  return Number.isFinite(value);
}
