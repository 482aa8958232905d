/*
 * Stores what users write, streams the beings' replies piece by piece, and serves the calls that
 * edit, copy and delete chats. A message from the websocket is checked, stored and then answered
 * by a reply that runs on its own; an edited message or a regenerated reply enters the same path.
 * The map of running replies ties this together: it marks a chat as busy, and its abort
 * controllers let a reply be stopped. Devices are told the ledger revision that holds a new chat
 * or a finished reply.
 */
import { randomUUID } from "node:crypto";
import { setTimeout as sleep } from "node:timers/promises";
import { Code, ConnectError } from "@connectrpc/connect";
import { sha256, type Account } from "../account";
import type { Companion, Content } from "../companion";
import { keptWith, refusal, type Caller, type Feature } from "../feature";
import { titleFrom } from "../language";
import type { AttachmentRecord, ChatRecord, MessageRecord } from "../records";
import { requireBeing } from "./beings";
import { payForMessage } from "./growth";
import { chosenModel } from "./models";
import { replyTo, type ReplyScript } from "./replies";
import { transcriptOf } from "./speech";
import type { Said } from "./talk";
import { payForReply } from "./wallet/balance";
import { activateInvitation } from "./wallet/invitations";

/**
 * With three characters per piece, this shows at most about 75 characters a second. A script's own
 * pace replaces it.
 */
const PACE_MS = 40;
const PIECE_LENGTH = 3;
/**
 * This is only the number that devices are told; how many attempts are shown depends on the
 * script's retries.
 */
const MAX_ATTEMPTS = 3;

/** The replies being written, by chat. */
const running = keptWith((_account: Account) => new Map<string, { requestId: string; stop: AbortController }>());

/** What the next replies of an account's beings will be; when empty, the beings choose. */
export const scripts = keptWith((_account: Account) => [] as ReplyScript[]);
/**
 * Each call uses up one prepared script, so callers ask for it once per reply, after the checks
 * that could still refuse the request.
 */
const nextScript = (account: Account, beingId: string, chatId: string, said: Said, again?: boolean) =>
  scripts(account).shift() ?? replyTo(account, beingId, chatId, said, again);

/** A message's text, and the kind of its attachment. */
function saidIn(text: string, attachments: Pick<AttachmentRecord, "duration_ms" | "mime_type">[] = []): Said {
  // Only the first attachment counts. A duration makes it a voice message whatever its type; a
  // duration of 0 or none leaves the choice to the MIME type.
  const [first] = attachments;
  const kind = first && (first.duration_ms ? "voice" : first.mime_type.startsWith("image/") ? "picture" : "file");
  return { text, kind };
}

/**
 * The default covers records without attachments, such as the assistant's messages.
 */
const saidBefore = ({ text, attachments_json = "[]" }: MessageRecord) =>
  saidIn(text, JSON.parse(attachments_json) as AttachmentRecord[]);

/**
 * The id is the client's own. It becomes the message's client_message_id and the request_id of the
 * reply's stream. An attachment's content is base64.
 */
interface UserMessage extends Content {
  id: string;
  being_id: string;
  chat_id?: string;
  memory_level?: string;
  text: string;
  attachments?: {
    client_attachment_id: string;
    duration_ms?: number;
    file_name: string;
    mime_type: string;
    content: string;
  }[];
}

/**
 * Refusals are thrown before anything is stored, and user_message turns them into error messages
 * for the devices. Without a chat_id a new chat is made; an id that isn't found is refused instead
 * of starting one.
 */
function receiveMessage(caller: Caller, request: UserMessage): void {
  const { server, account } = caller;
  const being = account.ledger.find("beings", request.being_id);
  const known = account.ledger.find("chats", request.chat_id ?? "");
  if (!being || (request.chat_id && !known)) throw new ConnectError("chat_not_found", Code.NotFound);
  // A chat has one reply at a time, since the running map holds a single entry per chat.
  if (known && running(account).has(known.id)) throw new ConnectError("chat_busy", Code.FailedPrecondition);
  // The id of a new chat is needed before its record exists, because the script is chosen with it.
  const chatId = known?.id ?? server.newId();
  const script = nextScript(account, being.id, chatId, saidIn(request.text, request.attachments));
  if (script.refusal) throw new ConnectError(script.refusal, Code.Aborted);

  const now = Date.now();
  // The title and memory level of the request count for a new chat alone; a known chat keeps its
  // own.
  const chat: ChatRecord = known ?? {
    id: chatId,
    being_id: request.being_id,
    title: titleFrom(request.text),
    memory_level: request.memory_level ?? "off",
    created_at: now,
    updated_at: now,
  };
  const message: MessageRecord = {
    id: server.newId(),
    client_message_id: request.id,
    being_id: chat.being_id,
    chat_id: chat.id,
    role: "user",
    text: request.text,
    attachments_json: JSON.stringify((request.attachments ?? []).map((upload) => saveAttachment(caller, upload))),
    created_at: now,
  };
  const revision = account.change((write) => {
    write.put("chats", { ...chat, updated_at: now });
    write.put("messages", message);
  });
  // The device doesn't know the new chat's id yet; request_id ties the chat to the message that it
  // sent.
  if (!known) {
    server.tell(account, {
      type: "open_chat",
      action_id: server.newId(),
      request_id: request.id,
      being_id: chat.being_id,
      chat_id: chat.id,
      required_revision: Number(revision),
      created_at: now,
    });
  }
  payForMessage(server, account);
  activateInvitation(server, account);
  // Not awaited, so the request is done while the reply is still being written. reply runs up to
  // its first wait at once, so the chat is already marked as busy when this method returns.
  void reply(caller, message, script);
}

export function saveAttachment(
  { server, account }: Pick<Caller, "server" | "account">,
  upload: NonNullable<UserMessage["attachments"]>[number],
) {
  // The size and the hash are those of the decoded bytes. The bytes go to the account's files
  // under the new id, and the returned record is what the message keeps.
  const content = Buffer.from(upload.content, "base64");
  const attachment: AttachmentRecord = {
    id: server.newId(),
    client_attachment_id: upload.client_attachment_id,
    file_name: upload.file_name,
    mime_type: upload.mime_type,
    size: content.length,
    content_sha256: sha256(content),
    duration_ms: upload.duration_ms,
  };
  account.files.set(attachment.id, { mimeType: upload.mime_type, content });
  return attachment;
}

function fail(
  { server, account }: Caller,
  request: { id: string; being_id: string; chat_id?: string },
  failure: object,
) {
  const { id: request_id, being_id, chat_id = "" } = request;
  server.tell(account, { type: "error", request_target: "chat", request_id, being_id, chat_id, ...failure });
}

/** Writes the answer to a stored message. Each stream message carries the whole reply so far. */
async function reply(caller: Caller, question: MessageRecord, script: ReplyScript): Promise<void> {
  const { server, account } = caller;
  const { being_id, chat_id } = question;
  // Copied messages have an empty client_message_id, so a reply to one of them needs a request id
  // of its own.
  const request_id = question.client_message_id || randomUUID();
  const chat = requireChat(account, chat_id);
  const model = chosenModel(server, account, requireBeing(account, being_id));
  const stop = new AbortController();
  // Set before the first wait, so that no second message can slip in before the chat counts as
  // busy.
  running(account).set(chat_id, { requestId: request_id, stop });

  const state = {
    type: "assistant_stream",
    chat_id,
    being_id,
    request_id,
    assistant_message_id: server.newId(),
    text: "",
    done: false,
    user_canceled: false,
    thinking: "",
    thinking_duration_ms: 0,
    reasoning_enabled: Boolean(script.thinking),
    recall_count: 0,
    memory_level: chat.memory_level,
    retrying: false,
    retry_attempt: 0,
    retry_max_attempts: 0,
    required_revision: 0,
  };
  // Merges the change into state and sends the whole state, so fields set earlier, such as
  // thinking, stay in the later messages.
  const show = (change: Partial<typeof state>) => server.tell(account, Object.assign(state, change));
  // A stop makes the sleep reject, which is how it breaks out of the loops below, at whichever
  // pause the reply has reached.
  const pause = () => sleep(script.pace ?? PACE_MS, undefined, { signal: stop.signal });
  const startedAt = Date.now();

  server.tell(account, { type: "ui", chat_id, ui: { typing: true, typing_text: "" } });
  try {
    await pause();
    const transcript = transcriptOf(question);
    // Stored before the answer begins, so devices can show what was said in a voice message.
    if (transcript) account.change((write) => write.put("messages", { ...question, text: transcript }));
    // With retries of 2, attempts 1 and 2 are shown and then the answer follows; without retries
    // the loop is skipped.
    for (let attempt = 1; attempt <= (script.retries ?? 0); attempt += 1) {
      show({ retrying: true, retry_attempt: attempt, retry_max_attempts: MAX_ATTEMPTS });
      await pause();
    }
    show({ retrying: false, recall_count: chat.memory_level === "off" ? 0 : (script.recallCount ?? 0) });
    for (const thinking of growing(script.thinking ?? "")) {
      await pause();
      show({ thinking, thinking_duration_ms: Date.now() - startedAt });
    }
    const answer = script.text.replace("{model}", model.name).replace("{reasoning}", model.reasoning || "off");
    for (const text of growing(answer)) {
      await pause();
      show({ text });
    }
  } catch (failure) {
    if (!stop.signal.aborted) throw failure;
    // The text shown so far stays in state, so a stopped reply is paid for and stored like a whole
    // one. If it was stopped before the first piece, neither happens.
    show({ user_canceled: true });
  }
  // Until here new messages and edits in this chat are refused. The rest of the method runs
  // without another wait.
  running(account).delete(chat_id);
  // The being, and its chats with it, may have been deleted meanwhile.
  if (!account.ledger.find("messages", question.id)) return;
  // A scripted failure comes after its text has been shown, and returns before the reply is paid
  // for or stored. The user's message stays, hence message_persisted. A stop by the user takes
  // precedence.
  if (script.failure && !state.user_canceled) {
    return fail(caller, { id: request_id, being_id, chat_id }, { message_persisted: true, ...script.failure });
  }
  if (script.truncated) server.tell(account, { type: "warning", code: "reply_truncated", request_id });
  if (state.text) payForReply(server, account, model, state.text);
  // storeReply runs before show is called, so the devices hear of the end together with the
  // revision that holds the reply. An empty reply stores nothing and gives the present revision.
  show({ done: true, required_revision: state.text ? Number(storeReply()) : account.ledger.revision });

  function storeReply() {
    // The stored message has the id that the stream announced, so devices can match the two.
    const { assistant_message_id: id, text, thinking, thinking_duration_ms, recall_count, memory_level } = state;
    const now = Date.now();
    return account.change((write) => {
      // The chat is read again because it may have been renamed while the reply was being written;
      // the copy from the start would undo that.
      write.put("chats", { ...requireChat(account, chat_id), updated_at: now });
      write.put("messages", {
        id,
        being_id,
        chat_id,
        role: "assistant",
        text,
        thinking,
        thinking_duration_ms,
        recall_count,
        memory_level,
        model_display_name: model.name,
        created_at: now,
      });
    });
  }
}

/**
 * Yields longer and longer beginnings of the text: seven characters give pieces of 3, 6 and 7, and
 * an empty text gives none. Spreading the string splits it by code points, so an emoji's surrogate
 * pair isn't cut in half.
 */
function* growing(text: string): Generator<string> {
  const characters = [...text];
  for (let end = PIECE_LENGTH; end < characters.length + PIECE_LENGTH; end += PIECE_LENGTH) {
    yield characters.slice(0, end).join("");
  }
}

function requireChat(account: Account, id: string): ChatRecord {
  const chat = account.ledger.find("chats", id);
  if (!chat) throw new ConnectError("no such chat", Code.NotFound);
  return chat;
}

/**
 * The calls that edit, delete or regenerate a message go through this, so none of them changes a
 * chat's messages under a running reply.
 */
function requireMessage(account: Account, id: bigint): MessageRecord {
  const message = account.ledger.find("messages", String(id));
  if (!message) throw new ConnectError("no such message", Code.NotFound);
  if (running(account).has(message.chat_id)) throw new ConnectError("a reply is running", Code.FailedPrecondition);
  return message;
}

/** Oldest first. */
function messagesOf(account: Account, chatId: string): MessageRecord[] {
  // The ids are compared as numbers, because as text "10" would come before "9". filter makes a
  // new array, so the sort doesn't touch the ledger's own list.
  return account.ledger
    .all("messages")
    .filter((message) => message.chat_id === chatId)
    .sort((one, other) => (BigInt(one.id) < BigInt(other.id) ? -1 : 1));
}

export const chats: Feature = {
  greeting: () => ({ chat_request_status_supported: true }),
  messages: {
    // The thrown error's plain text, such as "chat_busy", becomes the code that the device gets.
    // rawMessage is used because message would have the status code in front. Errors of other
    // kinds are logged too.
    user_message(content, caller) {
      const request = content as UserMessage;
      caller.account
        .once(request.id, () => receiveMessage(caller, request))
        .catch((failure: unknown) => {
          if (!(failure instanceof ConnectError)) console.error("user_message failed", failure);
          fail(caller, request, { code: ConnectError.from(failure).rawMessage, message_persisted: false });
        });
    },
    // An id that isn't among the running replies counts as ended, even if it was never seen.
    chat_request_status({ id }, { account }, answer) {
      const active = [...running(account).values()].some(({ requestId }) => requestId === id);
      const status = active ? "active" : "ended";
      answer({ type: "chat_request_status", request_id: id, status, required_revision: account.ledger.revision });
    },
  },
  calls: {
    stopChatReply({ chatId, requestId }, { account }) {
      const current = running(account).get(chatId);
      // The request must match as well as the chat, so a late stop for one reply can't end the
      // next one.
      const accepted = current?.requestId === requestId;
      if (accepted) current.stop.abort();
      return { accepted };
    },
    updateMessage({ messageId, text, allowHistorical }, caller) {
      const { account } = caller;
      const message = { ...requireMessage(account, messageId), text, asr_error_code: "", asr_request_id: "" };
      // A voice message may have an empty text: the new reply begins by transcribing the recording again.
      if (!text.trim() && !transcriptOf(message)) {
        throw new ConnectError("a message needs a text", Code.InvalidArgument);
      }
      // Here only the text changes: what follows stays and no new reply is written.
      if (allowHistorical || message.role === "assistant") {
        return { requiredRevision: account.change((write) => write.put("messages", message)) };
      }
      // The conversation goes on from the new text: what followed the old one no longer fits.
      const chat = messagesOf(account, message.chat_id);
      // In a chat of question, answer, question, answer, editing the first question removes the
      // other three messages.
      const followers = chat.slice(chat.findIndex(({ id }) => id === message.id) + 1);
      const requiredRevision = account.change((write) => {
        write.put("messages", message);
        for (const { id } of followers) write.remove("messages", id);
      });
      void reply(caller, message, nextScript(account, message.being_id, message.chat_id, saidBefore(message)));
      return { requiredRevision };
    },
    deleteMessage({ messageId }, { account }) {
      const { id } = requireMessage(account, messageId);
      return { requiredRevision: account.change((write) => write.remove("messages", id)) };
    },
    regenerateLatestReply({ messageId }, caller) {
      const { account } = caller;
      const { id, chat_id: chatId } = requireMessage(account, messageId);
      // A chat with a single message leaves latest undefined, which the check below refuses.
      const [question, latest] = messagesOf(account, chatId).slice(-2);
      if (latest?.id !== id || latest.role !== "assistant" || question?.role !== "user") {
        throw new ConnectError("only the latest reply can be written again", Code.FailedPrecondition);
      }
      // The old reply goes first; the new one gets an id of its own when its stream begins.
      const requiredRevision = account.change((write) => write.remove("messages", id));
      void reply(caller, question, nextScript(account, question.being_id, chatId, saidBefore(question), true));
      return { requiredRevision };
    },
    markChatSeen({ chatId, lastSeenMessageId }, { account }) {
      const chat = requireChat(account, chatId);
      // The larger id wins, so a late call from another device can't move the mark back.
      const seen = Math.max(chat.last_seen_message_id ?? 0, Number(lastSeenMessageId));
      return {
        requiredRevision: account.change((write) => write.put("chats", { ...chat, last_seen_message_id: seen })),
      };
    },
    renameChat({ chatId, title }, { account }) {
      const chat = { ...requireChat(account, chatId), title };
      return { requiredRevision: account.change((write) => write.put("chats", chat)) };
    },
    updateChatMemoryLevel({ chatId, memoryLevel }, { account }) {
      if (!["off", "low", "medium", "high"].includes(memoryLevel)) throw refusal("chat.memoryLevelInvalid");
      // A reply that is already running keeps the level it started with.
      const chat = { ...requireChat(account, chatId), memory_level: memoryLevel };
      return { ok: true, requiredRevision: account.change((write) => write.put("chats", chat)) };
    },
    // The messages get new ids in their old order, since messagesOf sorts by id. Their attachments
    // keep the same ids, so both chats refer to the same files. A reply still being written isn't
    // copied, because it isn't stored yet.
    copyChat({ chatId }, { server, account }) {
      const now = Date.now();
      const original = requireChat(account, chatId);
      const id = server.newId();
      const messages = messagesOf(account, chatId).map((message) => {
        return { ...message, id: server.newId(), client_message_id: "", chat_id: id };
      });
      const requiredRevision = account.change((write) => {
        // The whole copy counts as seen; an empty chat gets 0.
        const last_seen_message_id = Number(messages.at(-1)?.id ?? 0);
        write.put("chats", { ...original, id, last_seen_message_id, created_at: now, updated_at: now });
        for (const message of messages) write.put("messages", message);
      });
      return { chatId: id, requiredRevision };
    },
    deleteChat({ chatId }, { account }) {
      requireChat(account, chatId);
      // The stopped reply resumes after this call has removed the messages. It then no longer
      // finds its question and ends without storing anything.
      running(account).get(chatId)?.stop.abort();
      // A device drops the messages of a deleted being by itself, but not those of a chat.
      const requiredRevision = account.change((write) => {
        for (const { id } of messagesOf(account, chatId)) write.remove("messages", id);
        write.remove("chats", chatId);
      });
      return { requiredRevision };
    },
  },
};

/** Ends every reply at once, so that none outlives the server. */
export function stopReplies(server: Companion): void {
  // Aborting doesn't change the map during the loop: each reply removes its own entry later, when
  // its pause has rejected.
  for (const account of server.accounts.values()) for (const { stop } of running(account).values()) stop.abort();
}
