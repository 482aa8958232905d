import { and, desc, eq, sql } from "drizzle-orm";
import { useCallback, useEffect, useRef, useState } from "react";
import { createLatest } from "@/core/shared/async";
import { companionDatabase } from "@/data/database";
import { observeQuery } from "@/data/database/observe";
import { idOrder, messages, usedMemory, type MessageModel } from "@/data/database/schema";
import { chatMessageFromModel, type ChatMessage } from "./chatMessage";
import { createProjector } from "./projector";

/** The newest messages of a chat. */
interface LocalMessagesWindow {
  /** The list was built for this chat and this restore anchor. */
  messagesReady: boolean;
  /** Oldest first. */
  messages: ChatMessage[];
  hasOlderMessages: boolean;
  loadOlderMessages(): void;
  restoreAnchorMissing: boolean;
  /** Some reply in the chat used memory, so its memory can't be switched off any more. */
  memoryOffUnavailable: boolean;
}

type WindowContent = Omit<LocalMessagesWindow, "messagesReady" | "loadOlderMessages"> & {
  chatId: string;
  restoreAnchorId: string;
};

const PAGE_SIZE = 30;
const NO_MESSAGES: ChatMessage[] = [];
const WATCHED_COLUMNS: (keyof MessageModel)[] = [
  "text",
  "modelDisplayName",
  "thinking",
  "thinkingDurationMS",
  "recallCount",
  "memoryLevel",
  "captionErrorCode",
  "captionRequestId",
  "asrErrorCode",
  "asrRequestId",
];

/** Follows the newest messages of a chat. What was in view stays in view while newer messages arrive. */
export function openMessagesWindow(chatId: string, publish: (content: WindowContent) => void) {
  const { db } = companionDatabase;
  const inChat = eq(messages.chatId, chatId);
  const project = createProjector((row: MessageModel) => [chatMessageFromModel(row)]);
  const latest = createLatest();
  let restoreAnchorId = "";
  let limit = PAGE_SIZE;
  let memoryOffUnavailable = false;
  let content: WindowContent | undefined;
  let stopRows = () => {};

  const show = (next: WindowContent) => {
    content = next;
    publish(next);
  };

  const follow = () => {
    stopRows();
    latest.cancel();
    // One more than shown tells whether there are older ones.
    const newest = db
      .select()
      .from(messages)
      .where(inChat)
      .orderBy(desc(idOrder(messages.id)))
      .limit(limit + 1);
    stopRows = observeQuery(newest, build, { columns: WATCHED_COLUMNS });
  };
  const grow = (to: number) => {
    limit = Math.max(limit, to);
    follow();
  };

  /** How many messages are newer than this one; undefined when the chat doesn't hold it. */
  const positionOf = async (rows: MessageModel[], id: string): Promise<number | undefined> => {
    const index = rows.findIndex((row) => row.id === id);
    if (index >= 0) return index;
    const [found] = await db
      .select({ id: messages.id })
      .from(messages)
      .where(and(inChat, eq(messages.id, id)));
    return found && db.$count(messages, and(inChat, sql`${idOrder(messages.id)} > cast(${id} as integer)`));
  };

  const build = async (rows: MessageModel[]) => {
    const run = latest.begin();
    const anchor = restoreAnchorId ? await positionOf(rows, restoreAnchorId) : undefined;
    if (!run.isCurrent()) return;
    // Whole pages, so that the anchor is there when the list first shows.
    if (anchor !== undefined && anchor >= limit) return grow((Math.floor(anchor / PAGE_SIZE) + 1) * PAGE_SIZE);

    const inView = content?.messages ?? NO_MESSAGES;
    const newestInView = inView.at(-1);
    if (newestInView && newestInView.id !== rows[0]?.id) {
      const arrived = await positionOf(rows, newestInView.id);
      if (!run.isCurrent()) return;
      if (arrived && inView.length + arrived > limit) return grow(inView.length + arrived);
    }
    show({
      chatId,
      restoreAnchorId,
      messages: project(rows.slice(0, limit).reverse()),
      hasOlderMessages: rows.length > limit,
      restoreAnchorMissing: restoreAnchorId !== "" && anchor === undefined,
      memoryOffUnavailable,
    });
  };

  const withMemory = db
    .select({ id: messages.id })
    .from(messages)
    .where(and(inChat, usedMemory(messages)))
    .limit(1);
  const stopMemory = observeQuery(withMemory, (rows) => {
    memoryOffUnavailable = rows.length > 0;
    if (content && content.memoryOffUnavailable !== memoryOffUnavailable) show({ ...content, memoryOffUnavailable });
  });

  return {
    /** Starts the window, or widens it until it holds the anchor. */
    restore(messageId: string): void {
      restoreAnchorId = messageId;
      follow();
    },
    loadOlder(): void {
      if (!content?.hasOlderMessages) return;
      // While the user scrolls, the list asks again and again. Says that there are no older messages until the page is
      // there.
      content = { ...content, hasOlderMessages: false };
      grow(limit + PAGE_SIZE);
    },
    close(): void {
      stopRows();
      stopMemory();
      latest.cancel();
    },
  };
}

export function useLocalMessages(chatId: string, restoreAnchorMessageId = ""): LocalMessagesWindow {
  const chat = chatId.trim();
  const [built, setBuilt] = useState<WindowContent>();
  const opened = useRef<ReturnType<typeof openMessagesWindow>>(undefined);

  useEffect(() => {
    if (!chat) return;
    const window = openMessagesWindow(chat, setBuilt);
    opened.current = window;
    return () => {
      window.close();
      opened.current = undefined;
    };
  }, [chat]);
  useEffect(() => opened.current?.restore(restoreAnchorMessageId), [chat, restoreAnchorMessageId]);

  const loadOlderMessages = useCallback(() => opened.current?.loadOlder(), []);
  const content = built?.chatId === chat ? built : undefined;
  return {
    messagesReady: content?.restoreAnchorId === restoreAnchorMessageId,
    messages: content?.messages ?? NO_MESSAGES,
    hasOlderMessages: content?.hasOlderMessages ?? false,
    loadOlderMessages,
    restoreAnchorMissing: content?.restoreAnchorMissing ?? false,
    memoryOffUnavailable: content?.memoryOffUnavailable ?? false,
  };
}
