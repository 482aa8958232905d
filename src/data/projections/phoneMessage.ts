import { and, desc, eq, sql, type SQL } from "drizzle-orm";
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { keptForSession } from "@/core/sessionGuard";
import { isRecord, parseRecord, textOf, type JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { beings, phoneModeMessages, type PhoneModeMessageModel } from "@/data/database/schema";
import { parseChatAttachments, type ChatAttachment } from "./chatMessage";
import { createProjector } from "./projector";

type PhoneMessageKind = "text_message" | "image_message" | "voice_message" | "sticker_message" | "friend_request";

/** One message of the simulated phone as screens see it. Field names are the wire's. */
export interface PhoneModeMessage {
  id: string;
  client_message_id: string;
  being_id: string;
  kind: PhoneMessageKind;
  version: number;
  role: "user" | "assistant" | "system";
  text: string;
  /** Friend requests only; otherwise "". */
  being_name: string;
  /** The message's place in the being's conversation context: a decimal number, or "". */
  context_position: string;
  created_at: number;
  /** Text messages only. */
  reply_request_id?: string;
  quote_text?: string;
  quote_role?: "user" | "assistant";
  /** All but friend requests. */
  withdrawn?: boolean;
  /** Stickers only. */
  sticker_id?: string;
  /** Images and voice only, from here on. */
  duration_ms?: number;
  transcript?: string;
  image_name?: string;
  image_status?: string;
  error_code?: string;
  failure?: JsonRecord;
  attachment?: ChatAttachment;
  /** Only on the copy of a message that isn't stored yet. */
  delivery_status?: "sending" | "accepted" | "failed";
}

/** The newest format that this app reads; rows above it come from a newer server. */
const VERSION = 1;

/** One row gives one message, or none when it isn't to be shown. */
export function projectPhoneModeMessage(row: PhoneModeMessageModel): PhoneModeMessage[] {
  const kind = row.kind || "text_message";
  const payload = parseRecord(row.payloadJSON);
  if (row.version > VERSION || !(payload || kind === "text_message")) return [];
  const common = {
    id: row.id,
    client_message_id: textOf(payload?.client_message_id),
    being_id: row.beingId,
    version: row.version || VERSION,
    text: "",
    being_name: "",
    context_position: String(payload?.context_position ?? ""),
    created_at: row.createdAt,
  };
  switch (kind) {
    case "text_message":
      return textMessage(common, row, payload ?? {});
    case "sticker_message": {
      const role = row.role === "assistant" ? "assistant" : "user";
      const withdrawn = payload?.withdrawn === true;
      return [{ ...common, kind, role, withdrawn, sticker_id: textOf(payload?.sticker_id) }];
    }
    case "image_message":
    case "voice_message":
      return [{ ...common, kind, role: "user", ...mediaFields(payload ?? {}) }];
    case "friend_request":
      return [{ ...common, kind, role: "system", client_message_id: "", being_name: textOf(payload?.being_name) }];
    default:
      return [];
  }
}

function textMessage(
  common: Omit<PhoneModeMessage, "kind" | "role">,
  { role, text }: PhoneModeMessageModel,
  payload: JsonRecord,
): PhoneModeMessage[] {
  const withdrawn = payload.withdrawn === true;
  if (!isSpeaker(role) || !(text.trim() || withdrawn)) return [];
  const { quote_role } = payload;
  return [
    {
      ...common,
      kind: "text_message",
      role,
      text,
      withdrawn,
      reply_request_id: textOf(payload.reply_request_id),
      quote_text: textOf(payload.quote_text),
      ...(isSpeaker(quote_role) && { quote_role }),
    },
  ];
}

function mediaFields(payload: JsonRecord): Partial<PhoneModeMessage> {
  const optionalText = (value: unknown) => (typeof value === "string" ? value : undefined);
  return {
    withdrawn: payload.withdrawn === true,
    duration_ms: typeof payload.duration_ms === "number" ? payload.duration_ms : undefined,
    transcript: optionalText(payload.transcript),
    image_name: optionalText(payload.image_name),
    image_status: optionalText(payload.status),
    error_code: optionalText(payload.error_code),
    failure: isRecord(payload.failure) ? payload.failure : undefined,
    attachment: parseChatAttachments(JSON.stringify([payload.attachment]))[0],
  };
}

function isSpeaker(role: unknown): role is "user" | "assistant" {
  return role === "user" || role === "assistant";
}

/** The display order. */
export function comparePhoneMessages(a: PhoneModeMessage, b: PhoneModeMessage): number {
  return a.created_at - b.created_at || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0);
}

export const createPhoneMessageProjector = () => createProjector(projectPhoneModeMessage, comparePhoneMessages);

const WATCHED_COLUMNS: (keyof PhoneModeMessageModel)[] = [
  "kind",
  "version",
  "payloadJSON",
  "role",
  "text",
  "createdAt",
];
/** Several times what the screen shows at first, so that older messages are loaded before the user scrolls to them. */
const PAGE_SIZE = 45;

/**
 * The condition under which `projectPhoneModeMessage` shows a row, in SQL. Without it, hidden rows would use up the
 * query's limit.
 */
function isShown({ kind, version, role, text, payloadJSON }: typeof phoneModeMessages): SQL {
  const isWithdrawn = sql`case when json_valid(${payloadJSON}) then json_extract(${payloadJSON}, '$.withdrawn') end is 1`;
  const hasPayload = sql`case when json_valid(${payloadJSON}) then json_type(${payloadJSON}) end is 'object'`;
  const hasText = sql`trim(${text}, char(9, 10, 11, 12, 13, 32, 160, 12288)) <> ''`;
  return sql`${version} <= ${VERSION} and case
    when ${kind} in ('', 'text_message')
      then ${role} in ('user', 'assistant') and (${hasText} or ${isWithdrawn})
    else ${kind} in ('sticker_message', 'image_message', 'voice_message', 'friend_request') and ${hasPayload} end`;
}

const isOlder = (a: PhoneModeMessageModel, b: PhoneModeMessageModel) =>
  a.createdAt < b.createdAt || (a.createdAt === b.createdAt && a.id < b.id);

const newestFirst = [desc(phoneModeMessages.createdAt), desc(phoneModeMessages.id)];

interface LocalPhoneModeMessages {
  /** The newest messages, oldest first. */
  messages: PhoneModeMessage[];
  ready: boolean;
  error: boolean;
  hasOlder: boolean;
}

const LOADING: LocalPhoneModeMessages = { messages: [], ready: false, error: false, hasOlder: false };
const NONE: LocalPhoneModeMessages = { ...LOADING, ready: true };

/**
 * Follows the newest messages of a conversation, however long it is. Messages that have been shown stay when newer ones
 * arrive.
 */
export function openPhoneMessages(beingId: string, publish: (state: LocalPhoneModeMessages) => void) {
  const project = createPhoneMessageProjector();
  let state = LOADING;
  /** How many messages to show. More are shown only to keep those that were there before. */
  let wanted = PAGE_SIZE;
  let limit = 0;
  let oldest: PhoneModeMessageModel | undefined;
  let stopRows = () => {};

  const show = (next: LocalPhoneModeMessages) => {
    state = next;
    publish(next);
  };
  const follow = (rowsToRead: number) => {
    stopRows();
    limit = rowsToRead;
    // One more than shown tells whether there are older ones.
    const newest = companionDatabase.db
      .select()
      .from(phoneModeMessages)
      .where(and(eq(phoneModeMessages.beingId, beingId), isShown(phoneModeMessages)))
      .orderBy(...newestFirst)
      .limit(limit + 1);
    stopRows = observeQuery(newest, build, {
      columns: WATCHED_COLUMNS,
      onError: () => show({ ...NONE, error: true }),
    });
  };
  const build = (rows: PhoneModeMessageModel[]) => {
    const inView = oldest ? rows.filter((row) => !isOlder(row, oldest!)).length : 0;
    if (inView > limit) return follow(limit + PAGE_SIZE);
    const shown = rows.slice(0, Math.max(inView, wanted));
    oldest = shown.at(-1);
    const messages = project(shown);
    const hasOlder = rows.length > shown.length;
    const isNews = messages !== state.messages || hasOlder !== state.hasOlder || !state.ready || state.error;
    if (isNews) show({ messages, hasOlder, ready: true, error: false });
  };
  follow(wanted);
  return {
    loadOlder() {
      // While the user scrolls, the list asks again and again: ignore that until the requested page is there.
      if (!state.hasOlder || state.messages.length < wanted) return;
      wanted = state.messages.length + PAGE_SIZE;
      follow(Math.max(limit, wanted));
    },
    stop: () => stopRows(),
  };
}

/** One query and one projection for all screens that show the same conversation. */
interface SharedConversation extends ReturnType<typeof openPhoneMessages> {
  state: LocalPhoneModeMessages;
  listeners: Set<() => void>;
}

const conversations = new Map<string, SharedConversation>();

const stateOf = (beingId: string) => conversations.get(beingId)?.state ?? (beingId ? LOADING : NONE);

function openConversation(beingId: string): SharedConversation {
  const listeners = new Set<() => void>();
  const opened = openPhoneMessages(beingId, (state) => {
    conversation.state = state;
    for (const listener of [...listeners]) listener();
  });
  const conversation: SharedConversation = { ...opened, state: LOADING, listeners };
  return conversation;
}

/** The newest phone messages between the user and a being; `loadOlder` brings more of them. */
export function useLocalPhoneModeMessages(beingId: string): LocalPhoneModeMessages & { loadOlder: () => void } {
  const id = beingId.trim();
  const subscribe = useCallback(
    (listener: () => void) => {
      if (!id) return () => {};
      const conversation = conversations.get(id) ?? openConversation(id);
      conversations.set(id, conversation);
      conversation.listeners.add(listener);
      return () => {
        conversation.listeners.delete(listener);
        if (conversation.listeners.size > 0) return;
        conversation.stop();
        conversations.delete(id);
      };
    },
    [id],
  );
  const state = useSyncExternalStore(subscribe, () => stateOf(id));
  return useMemo(() => ({ ...state, loadOlder: () => conversations.get(id)?.loadOlder() }), [state, id]);
}

/** The database finds each being's newest message by index, however long the conversations are. */
const latestRows = () => {
  const { db } = companionDatabase;
  const ofBeing = and(eq(phoneModeMessages.beingId, beings.id), isShown(phoneModeMessages));
  const newest = sql`(select ${phoneModeMessages.id} from ${phoneModeMessages}
    where ${ofBeing} order by ${phoneModeMessages.createdAt} desc, ${phoneModeMessages.id} desc limit 1)`;
  const ids = db.select({ id: sql<string>`${newest}` }).from(beings);
  return db
    .select()
    .from(phoneModeMessages)
    .where(sql`${phoneModeMessages.id} in ${ids}`);
};

type LatestMessages = ReadonlyMap<string, PhoneModeMessage>;

/** When the list of contacts opens again, it starts with the messages that it showed last. */
const lastLatest = keptForSession((): { shown?: LatestMessages } => ({}));

/** Each being's latest stored phone message, by being; undefined until they have been read. */
export function useLatestPhoneMessages(): LatestMessages | undefined {
  const [latest, setLatest] = useState(() => lastLatest().shown);
  useEffect(() => {
    const last = lastLatest();
    const project = createPhoneMessageProjector();
    const show = (rows: PhoneModeMessageModel[]) => {
      last.shown = new Map(project(rows).map((message) => [message.being_id, message]));
      setLatest(last.shown);
    };
    return observeQuery(latestRows(), show, { columns: WATCHED_COLUMNS });
  }, []);
  return latest;
}
