import { desc, eq, getTableColumns, sql } from "drizzle-orm";
import { alias } from "drizzle-orm/sqlite-core";
import { create } from "zustand";
import { firstCharacter } from "@/core/shared/text";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { beings, chats, idOrder, messages, type BeingModel } from "@/data/database/schema";
import { createProjector } from "./projector";

/** What the list of chats and the list of beings both show of a being. */
interface ShownBeing {
  beingId: string;
  beingName: string;
  beingStatus: string;
  description: string;
  customInstruction: string;
  avatarSymbol: string;
  avatarRef: string;
  chatBackgroundRef: string;
  /** The point of the background that stays in view, each from 0 to 1. */
  chatBackgroundFocalX: number;
  chatBackgroundFocalY: number;
  chatBackgroundZoom: number;
  chatBackgroundSurfaceTransparency?: number;
  isCurrent: boolean;
  modelId: string;
  reasoningEnabled: boolean;
  reasoningOption: string;
  qualityEnabled: boolean;
}

/** One being as screens see it. */
export interface BeingIdentity extends ShownBeing {
  sourceType: string;
  /** JSON of the connection to an outside coding-agent terminal; "" when there is none. */
  ostrelBridge: string;
  phoneFriendStatus: "friend" | "pending";
}

/** One row of the chat list. Times are epoch milliseconds. */
export interface ChatSummary extends ShownBeing {
  chatId: string;
  beingSourceType: string;
  lastSeenMessageId: number;
  title: string;
  memoryLevel: string;
  legacyImportState: string;
  /** The last message, of either role; empty without messages. */
  previewText: string;
  previewRole: string;
  previewClientMessageId: string;
  previewAt: number;
  /** When the user last wrote, or the chat began. */
  lastInteractionAt: number;
  unreadCount: number;
  createdAt: number;
  updatedAt: number;
}

interface LocalChatsProjection {
  /** Most recent interaction first. */
  chats: ChatSummary[];
  /** Most recently updated first. */
  beings: BeingIdentity[];
  /** The state of the chat list. */
  status: "loading" | "ready" | "error";
}

// Of a being's columns, those that the chat list shows.
const { id, createdAt, updatedAt, phoneFriendStatus, ostrelBridge, ...beingColumns } = getTableColumns(beings);

const last = alias(messages, "last_message");
const inChat = eq(messages.chatId, chats.id);
const newestFirst = sql`order by ${idOrder(messages.id)} desc limit 1`;
const lastMessageId = sql`(select ${messages.id} from ${messages} where ${inChat} ${newestFirst})`;
const lastUserMessageAt = sql`(select ${messages.createdAt} from ${messages}
  where ${inChat} and ${messages.role} = 'user' ${newestFirst})`;
const unreadCount = sql<number>`(select count(*) from ${messages}
  where ${inChat} and ${idOrder(messages.id)} > cast(${chats.lastSeenMessageId} as integer))`;

const chatListColumns = {
  ...beingColumns,
  id: chats.id,
  beingId: beings.id,
  title: chats.title,
  memoryLevel: chats.memoryLevel,
  lastSeenMessageId: chats.lastSeenMessageId,
  legacyImportState: chats.legacyImportState,
  createdAt: chats.createdAt,
  updatedAt: chats.updatedAt,
  previewText: last.text,
  previewRole: last.role,
  previewClientMessageId: last.clientMessageId,
  previewAt: last.createdAt,
  lastInteractionAt: sql<number>`max(${chats.createdAt}, coalesce(${lastUserMessageAt}, 0))`.as("last_interaction_at"),
  unreadCount: unreadCount.as("unread_count"),
};

/** The database finds the last messages and counts the unread ones by index, however long the chats are. */
const chatRows = () =>
  companionDatabase.db
    .select(chatListColumns)
    .from(chats)
    .innerJoin(beings, eq(beings.id, chats.beingId))
    .leftJoin(last, eq(last.id, lastMessageId))
    .orderBy(desc(sql`last_interaction_at`), desc(chats.updatedAt));
type ChatRow = Awaited<ReturnType<typeof chatRows>>[number];

const beingRows = () => companionDatabase.db.select().from(beings).orderBy(desc(beings.updatedAt));

/** The letter that stands for a being without an avatar. */
export function avatarSymbolForBeing({ avatarSymbol, name }: Pick<BeingModel, "avatarSymbol" | "name">): string {
  return firstCharacter(avatarSymbol || name || "B").toUpperCase();
}

function shownBeing(beingId: string, being: Pick<BeingModel, keyof typeof beingColumns>): ShownBeing {
  return {
    beingId,
    beingName: being.name,
    beingStatus: being.status,
    description: being.description,
    customInstruction: being.customInstruction,
    avatarSymbol: avatarSymbolForBeing(being),
    avatarRef: being.avatarRef,
    chatBackgroundRef: being.chatBackgroundRef,
    chatBackgroundFocalX: being.chatBackgroundFocalX,
    chatBackgroundFocalY: being.chatBackgroundFocalY,
    chatBackgroundZoom: being.chatBackgroundZoom,
    chatBackgroundSurfaceTransparency: being.chatBackgroundSurfaceTransparency ?? undefined,
    isCurrent: being.isCurrent,
    modelId: being.modelId,
    reasoningEnabled: being.reasoningEnabled,
    reasoningOption: being.reasoningOption,
    qualityEnabled: being.qualityEnabled,
  };
}

const projectBeings = createProjector((being: BeingModel): BeingIdentity[] => [
  {
    ...shownBeing(being.id, being),
    sourceType: being.sourceType,
    ostrelBridge: being.ostrelBridge,
    phoneFriendStatus: being.phoneFriendStatus === "pending" ? "pending" : "friend",
  },
]);

const projectChats = createProjector((row: ChatRow): ChatSummary[] => [
  {
    ...shownBeing(row.beingId, row),
    chatId: row.id,
    beingSourceType: row.sourceType,
    lastSeenMessageId: row.lastSeenMessageId,
    title: row.title,
    memoryLevel: row.memoryLevel || "off",
    legacyImportState: row.legacyImportState || "none",
    previewText: row.previewText ?? "",
    previewRole: row.previewRole ?? "",
    previewClientMessageId: row.previewClientMessageId ?? "",
    previewAt: row.previewAt ?? 0,
    lastInteractionAt: row.lastInteractionAt,
    unreadCount: row.unreadCount,
    createdAt: row.createdAt,
    updatedAt: Math.max(row.updatedAt, row.previewAt ?? 0),
  },
]);

const NOTHING_YET: LocalChatsProjection = { chats: [], beings: [], status: "loading" };

/** The account's chats and beings, the same for all screens. */
export const useLocalChatsProjection = create<LocalChatsProjection>()(() => NOTHING_YET);
export const useLocalChats = () => useLocalChatsProjection(({ chats }) => chats);
export const useLocalBeingIdentities = () => useLocalChatsProjection(({ beings }) => beings);

let hydration: Promise<void> | undefined;
let observations: (() => void)[] = [];
/** Callbacks that wait for the first lists. */
let waiting: (() => void)[] = [];

/** Starts the projection. Resolves once the first lists have been read, or couldn't be read; never fails. */
export function hydrateLocalChatsProjection(): Promise<void> {
  return (hydration ??= refreshLocalChatsProjection());
}

/** Reads everything anew and follows it from there. */
export function refreshLocalChatsProjection(): Promise<void> {
  endObservations();
  const unread = new Set(["chats", "beings"]);
  const publish = (list: "chats" | "beings", state: Partial<LocalChatsProjection>) => {
    useLocalChatsProjection.setState(state);
    unread.delete(list);
    if (unread.size === 0) releaseWaiting();
  };
  const reportFailure = (list: "chats" | "beings", state: Partial<LocalChatsProjection>) => (error: unknown) => {
    console.error("[chats projection] list not read", { list, error: String(error) });
    // Makes the next session read again, instead of waiting for a change in the database.
    hydration = undefined;
    publish(list, state);
  };
  observations = [
    observeQuery(chatRows(), (rows) => publish("chats", { chats: projectChats(rows), status: "ready" }), {
      columns: Object.keys(chatListColumns) as (keyof ChatRow)[],
      onError: reportFailure("chats", { status: "error" }),
    }),
    observeQuery(beingRows(), (rows) => publish("beings", { beings: projectBeings(rows) }), {
      columns: Object.keys(getTableColumns(beings)) as (keyof BeingModel)[],
      onError: reportFailure("beings", {}),
    }),
  ];
  return new Promise((resolve) => waiting.push(resolve));
}

export function resetLocalChatsProjectionRuntime(): void {
  endObservations();
  hydration = undefined;
  useLocalChatsProjection.setState(NOTHING_YET);
  releaseWaiting();
}

function endObservations(): void {
  for (const stop of observations) stop();
  observations = [];
}

function releaseWaiting(): void {
  for (const release of waiting) release();
  waiting = [];
}
