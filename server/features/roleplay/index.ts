/*
 * Answers the calls of the role play, from importing a card to chatting, branching, drafting and
 * painting. Handlers find the card or chat through the require functions, check the request
 * against the present state, and change the objects of the theater module in place. Replies,
 * drafts and pictures go on after their call was answered, and tellOfChange announces the news.
 * Calls that start such work run inside `once` under their request id. Edits and selections carry
 * the swipe revision that the client last saw, and a mismatch is refused as outdated.
 */
import { Code } from "@connectrpc/connect";
import { refusal, type Feature } from "../../feature";
import { publishSettings, settingsFor } from "../clientSettings";
import {
  addCard,
  addChat,
  isReplying,
  namesIn,
  newMessage,
  once,
  paint,
  reply,
  requireCard,
  requireChat,
  shelf,
  shown,
  tellOfChange,
  titleOf,
  writeDraft,
  type AuthorNote,
  type Card,
  type Chat,
  type Message,
} from "./theater";

const PAGE_SIZE = 30;

/**
 * Aborted means that the client worked from an old state and may look again; FailedPrecondition,
 * below, means that the chat's present state doesn't allow the request.
 */
const outdated = (reason: string) => refusal(`roleplay.${reason}`, Code.Aborted);
const impossible = (reason: string) => refusal(`roleplay.${reason}`, Code.FailedPrecondition);
/**
 * Compares JSON text, so the order of keys counts. Both sides need their fields built in the same
 * order, as noteFields and fieldsOf do.
 */
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const cardSummary = ({ id, content, modelId }: Card) => ({ id, name: content.name, modelId });

const chatSummary = (chat: Chat) => ({
  id: chat.id,
  sourceChatId: chat.sourceChatId,
  title: titleOf(chat),
  preview: chat.messages.length > 0 ? shown(chat.messages.at(-1)!).text : "",
  messageCount: BigInt(chat.messages.length),
  updatedAtMs: BigInt(chat.updatedAtMs),
});

/**
 * Describes the version shown; of the others, the client gets just the count. A picture is stale
 * while the shown text differs from the one it was painted for, so restoring that text makes it
 * current again.
 */
function messageRecord(message: Message) {
  const { id, requestId, role, createdAtMs, versions, index, revision } = message;
  const { text, status, errorKey, pictures } = shown(message);
  return {
    id,
    requestId,
    role,
    text,
    status,
    errorKey,
    createdAtMs: BigInt(createdAtMs),
    swipeRevision: revision,
    swipeIndex: index,
    swipeCount: versions.length,
    images: pictures.map((picture) => ({ ...picture, stale: picture.text !== text })),
  };
}

function requireMessage(chat: Chat, id: bigint): Message {
  const message = chat.messages.find((one) => one.id === id);
  if (!message) throw refusal("roleplay.messageNotFound", Code.NotFound);
  return message;
}

/** The character's newest reply: the only message with other versions to choose from. */
function requireLatestReply(chat: Chat, id: bigint): Message {
  // An empty chat is refused here too: its missing last message has no id that could equal the
  // requested one.
  const latest = chat.messages.at(-1);
  if (latest?.id !== id || latest.role !== "assistant") throw impossible("swipeUnavailable");
  return latest;
}

/**
 * Copies the five fields alone, in a fixed order. That drops whatever else a request object
 * carries, keeps the stored note apart from it, and lets isSame compare the results.
 */
const noteFields = ({ text, interval, depth, position, role }: AuthorNote): AuthorNote => ({
  text,
  interval,
  depth,
  position,
  role,
});

const notesOf = (card: Card, chat: Chat) => ({ chat: noteFields(chat.note), card: { ...card.note } });

export const roleplay: Feature = {
  calls: {
    // A Map keeps the order of insertion, so the reversed copy starts with the card imported last.
    listRoleplayCards: (_, { account }) => ({ cards: [...shelf(account).values()].reverse().map(cardSummary) }),
    getRoleplayCard({ cardId, includeOriginal, includeIntroduction }, { account }) {
      const card = requireCard(account, cardId);
      const { content, png } = card;
      const named = namesIn(account, card);
      return {
        ...cardSummary(card),
        ...(includeOriginal && { originalPng: png }),
        ...(includeIntroduction && {
          introduction: {
            description: named(content.description),
            personality: named(content.personality),
            creator: content.creator,
            characterVersion: content.character_version,
            creatorNotes: named(content.creator_notes),
            tags: content.tags,
          },
        }),
      };
    },
    importRoleplayCard({ content }, caller) {
      const card = addCard(caller, content);
      tellOfChange(caller);
      return cardSummary(card);
    },
    // The chats live inside the card, so they go with it. The lookup comes first to refuse an
    // unknown id.
    deleteRoleplayCard({ cardId }, caller) {
      requireCard(caller.account, cardId);
      shelf(caller.account).delete(cardId);
      tellOfChange(caller);
      return {};
    },
    setRoleplayModel({ cardId, modelId }, { account }) {
      const card = requireCard(account, cardId);
      card.modelId = modelId;
      return cardSummary(card);
    },

    listRoleplayChats({ cardId }, { account }) {
      const chats = [...requireCard(account, cardId).chats.values()];
      return { chats: chats.sort((one, other) => other.updatedAtMs - one.updatedAtMs).map(chatSummary) };
    },
    createRoleplayChat({ cardId, sourceChatId, throughMessageId, requestId }, caller) {
      const { server, account } = caller;
      const card = requireCard(account, cardId);
      return once(account, requestId, `chat of ${cardId}`, () => {
        const source = sourceChatId ? requireChat(account, { cardId, chatId: sourceChatId }).chat : undefined;
        // The branch must start at a message of the source that is no longer being written. A
        // copied running version would have nobody to finish it, since the timers fill the
        // original, and the branch would count as busy until stopped.
        const isPart = source?.messages.some((one) => one.id === throughMessageId && shown(one).status !== "running");
        if (source && !isPart) throw refusal("roleplay.invalidBranch");
        // These defaults matter for a fresh chat; addChat prefers the note of the source when
        // there is one.
        const { note } = settingsFor(server, account).roleplayAuthorNote!;
        const chat = addChat(caller, card, noteFields(note!), source, throughMessageId);
        tellOfChange(caller);
        return chatSummary(chat);
      });
    },
    getRoleplayMessages(request, { account }) {
      const { chat } = requireChat(account, request);
      const { beforeId } = request;
      // Without beforeId, the page is the newest one. With 45 messages, it holds the last 30 and
      // hasOlder is true; asking again before the first of those gives the other 15 and hasOlder
      // false.
      const before = beforeId ? chat.messages.filter(({ id }) => id < beforeId) : chat.messages;
      return {
        messages: before.slice(-PAGE_SIZE).map(messageRecord),
        hasOlder: before.length > PAGE_SIZE,
        imageRunning: chat.picturesRunning > 0,
        draftRunning: [...chat.drafts.values()].some(({ status }) => status === "running"),
      };
    },

    // Serves three requests, tried in this order: another version of the latest reply, a retry of
    // one that broke off, or a new line by the user. Just one reply may run per chat.
    sendRoleplayMessage(request, caller) {
      const { account, server } = caller;
      const { card, chat } = requireChat(account, request);
      const { requestId, text, retryRequestId, regenerateMessageId, expectedSwipeRevision } = request;
      return once(account, requestId, `line in ${chat.id}`, () => {
        if (isReplying(chat)) throw impossible("busy");
        // The revision is compared when the client sent one; without it, the request goes ahead.
        const requireRevision = ({ revision }: Message) => {
          if (expectedSwipeRevision !== undefined && expectedSwipeRevision !== revision)
            throw outdated("swipeConflict");
        };
        if (regenerateMessageId) {
          const message = requireLatestReply(chat, regenerateMessageId);
          requireRevision(message);
          reply(caller, card, chat, message);
        } else if (retryRequestId) {
          // A user's line and its answer share a request id, so the last message can be matched to
          // the request that began it. Stopped, interrupted and failed replies qualify.
          const message = chat.messages.at(-1);
          const isRetryable =
            message?.requestId === retryRequestId && !["done", "running"].includes(shown(message).status);
          if (!message || !isRetryable) throw impossible("retryUnavailable");
          requireRevision(message);
          // The broken version must go before reply adds its replacement. With three versions and
          // the third failed, two remain and the new one is the third again; reply thus also
          // computes the same turn as before.
          message.versions.splice(message.index, 1);
          reply(caller, card, chat, message);
        } else {
          if (!text.trim()) throw refusal("roleplay.invalidInput");
          const line = newMessage(server, "user", [text], requestId);
          // The answer has no version yet, and `shown` would find nothing in it. It must reach
          // reply in the same synchronous run, before another call reads the chat.
          const answer = newMessage(server, "assistant", [], requestId);
          chat.messages.push(line, answer);
          reply(caller, card, chat, answer);
        }
        return {};
      });
    },
    // Changing the status is enough: the writer in reply checks it before the next piece and
    // quits. The text written so far stays.
    stopRoleplayMessage(request, caller) {
      const { chat } = requireChat(caller.account, request);
      for (const message of chat.messages) {
        const version = shown(message);
        if (version.status === "running") version.status = "stopped";
      }
      tellOfChange(caller);
      return {};
    },
    editRoleplayMessage(request, caller) {
      const { chat } = requireChat(caller.account, request);
      const message = requireMessage(chat, request.messageId);
      const version = shown(message);
      if (isReplying(chat)) throw impossible("busy");
      if (!request.text.trim()) throw refusal("roleplay.invalidInput");
      // A repeated edit, since the first answer got lost.
      if (version.text === request.text) return messageRecord(message);
      // Both must match, since the same text can stand in another version, and the revision tells
      // those apart.
      const isCurrent = version.text === request.expectedText && message.revision === request.expectedSwipeRevision;
      if (!isCurrent) throw outdated("editConflict");
      version.text = request.text;
      message.revision += 1n;
      tellOfChange(caller);
      return messageRecord(message);
    },
    selectRoleplayReply({ messageId, swipeIndex, expectedSwipeRevision, ...place }, caller) {
      const { chat } = requireChat(caller.account, place);
      const message = requireLatestReply(chat, messageId);
      if (isReplying(chat)) throw impossible("busy");
      // Comes before the revision check, so that a repeated request, whose first run already
      // raised the revision, gets its answer instead of a conflict.
      if (message.index === swipeIndex) return messageRecord(message);
      if (message.revision !== expectedSwipeRevision) throw outdated("swipeConflict");
      // An index outside the list, negative ones included, finds no version.
      if (!message.versions[swipeIndex]) throw impossible("swipeUnavailable");
      message.index = swipeIndex;
      message.revision += 1n;
      tellOfChange(caller);
      return messageRecord(message);
    },

    // The text isn't in the answer. It grows in chat.drafts under the request id, where
    // getRoleplayDraft finds it.
    generateRoleplayDraft({ requestId, prefix, ...place }, caller) {
      const { card, chat } = requireChat(caller.account, place);
      return once(caller.account, requestId, `draft in ${chat.id}`, () => {
        if (isReplying(chat)) throw impossible("busy");
        writeDraft(caller, card, chat, requestId, prefix);
        return {};
      });
    },
    getRoleplayDraft({ requestId, ...place }, { account }) {
      const draft = requireChat(account, place).chat.drafts.get(requestId);
      if (!draft) throw refusal("roleplay.draftNotFound", Code.NotFound);
      return { ...draft };
    },
    generateRoleplayImage({ requestId, messageId, expectedSwipeRevision, ...place }, caller) {
      const { chat } = requireChat(caller.account, place);
      return once(caller.account, requestId, `picture in ${chat.id}`, () => {
        const message = requireMessage(chat, messageId);
        if (message.revision !== expectedSwipeRevision) throw outdated("swipeConflict");
        // Not awaited, so the call is answered before the picture exists. The version is picked
        // now, and the picture goes to it even if another one is shown by then.
        void paint(caller, chat, shown(message));
        return {};
      });
    },

    getRoleplayAuthorNotes(request, { account }) {
      const { card, chat } = requireChat(account, request);
      return notesOf(card, chat);
    },
    setRoleplayAuthorNotes({ notes, expectedNotes, ...place }, caller) {
      const { card, chat } = requireChat(caller.account, place);
      // Gives undefined when either note is missing, which makes setRoleplayAuthorNotes refuse
      // incomplete `notes`.
      const fieldsOf = (given: typeof notes) =>
        given?.chat &&
        given.card && {
          chat: noteFields(given.chat),
          card: { text: given.card.text, enabled: given.card.enabled, mode: given.card.mode },
        };
      const next = fieldsOf(notes);
      if (!next) throw refusal("roleplay.invalidInput");
      const held = notesOf(card, chat);
      // Notes that already equal the wanted ones pass, so a repeated request succeeds. Otherwise
      // the held notes must be those that the client expected, or a change made in between would
      // be lost.
      if (!isSame(held, next) && !isSame(held, fieldsOf(expectedNotes))) throw outdated("noteConflict");
      chat.note = next.chat;
      // This note belongs to the card, so the change reaches its other chats as well; the one
      // above stays within this chat.
      card.note = next.card;
      tellOfChange(caller);
      return notesOf(card, chat);
    },
    // createRoleplayChat reads these defaults when a chat starts. Existing chats keep their own
    // copy of the note.
    setRoleplayAuthorNoteDefaults({ note, allowWorldbookScan }, { server, account }) {
      publishSettings(
        server,
        { roleplayAuthorNote: { note: noteFields(note!) as never, allowWorldbookScan } },
        account,
      );
      return {};
    },
    // Takes off the bookkeeping fields of the protobuf message, so that the plain settings alone
    // are published.
    setRoleplayWorldbookSettings({ $typeName: _, $unknown: __, ...settings }, { server, account }) {
      publishSettings(server, { roleplayWorldbook: settings }, account);
      return {};
    },
  },
  downloads: {
    "roleplay-images": (query, { account }) => account.files.get(query.get("id") ?? ""),
  },
};
