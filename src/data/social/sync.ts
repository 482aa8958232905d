import { toJsonString } from "@bufbuild/protobuf";
import { getCompanionClient } from "@/core/rpc/client";
import {
  SocialConversationSchema,
  SocialMessageSchema,
  type PullSocialSyncResponse,
  type SocialAttachment,
  type SocialConversation,
  type SocialMessage,
} from "@/core/rpc/gen/companion/v1/social_pb";
import { requireSession, sessionOfToken, type SessionGuard } from "@/core/sessionGuard";
import { companionDatabase } from "@/data/database";
import { isOneOf } from "@/data/database/conditions";
import { socialMessages } from "@/data/database/schema";
import { deleteLocalAttachments } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { companionSyncDiagnostics } from "@/data/sync/diagnostics";
import { enqueueForSession, type SyncRun } from "@/data/sync/queue";
import { readSocialRecord } from "./records";

const REVISION_KEY = "companion_social_revision_v1";
/** Set until the device has all earlier messages, however often the app ends meanwhile. */
const FILLING_KEY = "companion_social_filling_v1";

type MessageListener = (message: SocialMessage, conversation: SocialConversation) => void;
const listeners = new Set<MessageListener>();

/** Calls the listener for every message that another person has just written. Returns the function that ends this. */
export function onSocialMessage(listener: MessageListener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** A social file in the form in which the attachment store keeps files. */
export function socialChatAttachment(attachment: SocialAttachment): ChatAttachment {
  const id = `social:${attachment.id}`;
  return {
    id,
    client_attachment_id: id,
    file_name: attachment.fileName,
    mime_type: attachment.mimeType,
    size: Number(attachment.size),
    content_sha256: attachment.sha256,
    duration_ms: attachment.durationMs,
  };
}

interface Run {
  session: SessionGuard;
  /** Whether listeners hear of new messages, from the next batch on. */
  announces: boolean;
  /** Whether to pull once more: there are more batches, or something has changed since the current one was requested. */
  again: boolean;
  done: Promise<void>;
}

let running: Run | undefined;

/**
 * Brings the conversations between people onto the device. `notify` tells listeners of new messages. With
 * `requiredRevision`, it resolves only once the device has that revision. Calls during a run join it.
 */
export async function syncSocial(accessToken: string, notify = false, requiredRevision = 0n): Promise<void> {
  const token = accessToken.trim();
  const session = sessionOfToken(token);
  if (!token || !session.holds()) return;
  if (running?.session.holds()) {
    if (notify) running.again = running.announces = true;
    await running.done;
    return requiredRevision > 0n ? syncSocial(accessToken, notify, requiredRevision) : undefined;
  }
  const run: Run = { session, announces: notify, again: false, done: Promise.resolve() };
  running = run;
  run.done = pullAll(token, run, requiredRevision)
    .catch((failure: unknown) => {
      // Failures of a session that has ended don't matter any more.
      if (session.holds()) throw failure;
    })
    .finally(() => {
      if (running === run) running = undefined;
    });
  return run.done;
}

/** Each batch waits for its turn anew, so that a long history doesn't hold up what beings write meanwhile. */
async function pullAll(token: string, run: Run, requiredRevision: bigint): Promise<void> {
  const pullNext = () => enqueueForSession(token, "social", (job) => pullBatch(job, run, requiredRevision));
  while (await pullNext());
}

/** Returns whether there is more to pull. */
async function pullBatch(job: SyncRun, run: Run, requiredRevision: bigint): Promise<boolean> {
  const stored = await companionDatabase.getLocalValue(REVISION_KEY);
  const revision = BigInt(stored ?? 0);
  if (!run.again && requiredRevision > 0n && revision >= requiredRevision) return false;
  // A new device gets years of messages: none of them is news.
  const isFirstFill = !stored || (await companionDatabase.getLocalValue(FILLING_KEY)) === "1";
  run.again = false;
  const { accessToken, session } = job;
  const batch = await getCompanionClient({ accessToken })
    .pullSocialSync({ revision }, { signal: session.signal })
    .finally(() => requireSession(session));
  const previous = await storedMessages(batch.messages.map(({ id }) => id));
  await deleteFiles(batch.messages, previous);
  await store(batch, isFirstFill && batch.hasMore, job);
  if (run.announces && !isFirstFill) announce(batch, previous);
  run.again ||= batch.hasMore;
  if (!run.again && batch.revision < requiredRevision) throw new Error("social_revision_not_reached");
  return run.again;
}

async function storedMessages(ids: string[]): Promise<Map<string, SocialMessage | undefined>> {
  const rows = await companionDatabase.db.select().from(socialMessages).where(isOneOf(socialMessages.id, ids));
  return new Map(rows.map(({ id, payloadJSON }) => [id, readSocialRecord(SocialMessageSchema, payloadJSON)]));
}

async function deleteFiles(messages: SocialMessage[], previous: Map<string, SocialMessage | undefined>): Promise<void> {
  const removed = messages
    .filter(({ deleted }) => deleted)
    .flatMap(({ id }) => previous.get(id)?.attachment ?? [])
    .map(socialChatAttachment);
  try {
    await deleteLocalAttachments(removed);
  } catch (error) {
    // The file stays behind. Failing here would bring the same batch again, and end social sync for good.
    companionSyncDiagnostics.error("social files", error, { count: removed.length });
  }
}

/** One batch, with the revision that it brings. */
function store(batch: PullSocialSyncResponse, isFilling: boolean, job: SyncRun): Promise<void> {
  const { conversations, messages, revision } = batch;
  return companionDatabase.write(async (writer) => {
    await writer.applyChanges({
      social_conversations: {
        updated: conversations.map((conversation) => ({
          id: conversation.id,
          payload_json: toJsonString(SocialConversationSchema, conversation),
          updated_at: Number(conversation.updatedAt),
        })),
      },
      social_messages: {
        updated: messages.map((message) => ({
          id: message.id,
          conversation_id: message.conversationId,
          sender_id: message.senderId,
          client_message_id: message.clientMessageId,
          sequence: Number(message.sequence),
          payload_json: toJsonString(SocialMessageSchema, message),
        })),
      },
    });
    await writer.setLocalValue(REVISION_KEY, String(revision));
    await writer.setLocalValue(FILLING_KEY, isFilling ? "1" : "");
    // Checked last: if the session has ended, this rolls back all rows of the batch.
    requireSession(job.session);
  });
}

function announce({ conversations, messages }: PullSocialSyncResponse, previous: Map<string, unknown>): void {
  for (const message of messages) {
    const conversation = conversations.find(({ id }) => id === message.conversationId);
    if (!conversation || message.deleted || previous.has(message.id)) continue;
    if (message.senderId === conversation.myActorId) continue;
    for (const listener of [...listeners]) listener(message, conversation);
  }
}
