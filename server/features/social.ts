/*
 * Lets two people hold a conversation, and brings each change to their devices by pulls.
 * Conversations and attachments belong to the server, while each account has its own change
 * counter. A change is first noted under a new count for both people, and then their devices are
 * told or a notification is counted. A device pulls with the last revision it has and gets what
 * changed after it, in batches. Names and pictures aren't stored with messages but are built from
 * the account at each pull.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { Code } from "@connectrpc/connect";
import {
  SocialActorSchema,
  SocialMessageSchema,
  type SocialActor,
  type SocialMessage,
} from "@/core/rpc/gen/companion/v1/social_pb";
import { sha256, type Account, type StoredFile } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";
import { countOneMore } from "./notifications";

interface Conversation {
  id: string;
  /**
   * Exactly two, so the peer is whichever of them isn't the account that asks.
   */
  people: [Account, Account];
  /** Only friends write to each other. */
  canSend: boolean;
  updatedAt: number;
  /**
   * In the order of writing. Messages are only appended, and their sequence numbers rest on that.
   */
  messages: SocialMessage[];
}

/** The most changes that one pull brings. */
const BATCH = 20;

const conversationsOf = keptWith((_server: Companion) => new Map<string, Conversation>());

/** Counts the changes that each person gets, and notes at which count each conversation and message last changed. */
const changesOf = keptWith((_account: Account) => ({ revision: 0, at: new Map<string, number>() }));

export function actorOf(account: Account): SocialActor {
  const { preferred_name: name = "", avatar_ref: avatarRef = "" } = account.user;
  // A deleted account keeps its actor id, so its old messages still have a sender, but its name
  // and picture are left out.
  const known = account.isDeleted ? { deleted: true } : { name, avatarRef };
  return create(SocialActorSchema, { id: `actor-${account.id}`, kind: "user", ...known });
}

/** People who have deleted their account. Others still see them where they wrote. */
const formerPeopleOf = keptWith((_server: Companion): Account[] => []);

/**
 * Searches by the derived actor id, among former people too, since their messages still point to
 * them.
 */
export const personOf = (server: Companion, actorId: string) =>
  [...server.accounts.values(), ...formerPeopleOf(server)].find((account) => actorOf(account).id === actorId);

/** Notes a change, so that the devices of both people get it with their next pull. */
function noteSocialChange({ people }: Conversation, ...ids: string[]): void {
  for (const person of people) {
    const changes = changesOf(person);
    // Each id gets a count of its own. From revision 5, a conversation and its new message become
    // 6 and 7, and an id noted before moves up to its new count.
    for (const id of ids) changes.at.set(id, ++changes.revision);
  }
}

/**
 * Two people have at most one conversation, because openConversation looks here before it makes
 * one, so the first match is enough.
 */
const conversationBetween = (server: Companion, one: Account, other: Account) =>
  [...conversationsOf(server).values()].find(({ people }) => people.includes(one) && people.includes(other));

/**
 * Notes the change before telling the devices, so that a pull set off by the news already finds
 * it.
 */
function showConversation(server: Companion, conversation: Conversation): void {
  noteSocialChange(conversation, conversation.id);
  for (const person of conversation.people) server.tell(person, { type: "resource_changed", resource: "social" });
}

function changeConversation(server: Companion, conversation: Conversation, canSend: boolean): void {
  Object.assign(conversation, { canSend, updatedAt: Date.now() });
  showConversation(server, conversation);
}

/** Shows a person's new name and picture to everyone who has a conversation with them. */
export function showPerson(server: Companion, account: Account): void {
  // Marking the conversation as changed is enough, since the next pull builds the peer from the
  // account as it is then.
  for (const conversation of conversationsOf(server).values()) {
    if (conversation.people.includes(account)) showConversation(server, conversation);
  }
}

export function openConversation(server: Companion, one: Account, other: Account): Conversation {
  // Friends who find each other again get their old conversation back, with its id and messages.
  // The time of 0 in a new one is replaced at once by changeConversation.
  const conversation: Conversation = conversationBetween(server, one, other) ?? {
    id: server.newId(),
    people: [one, other],
    canSend: true,
    updatedAt: 0,
    messages: [],
  };
  conversationsOf(server).set(conversation.id, conversation);
  changeConversation(server, conversation, true);
  return conversation;
}

/** Closes a conversation: its messages stay, but nobody can write new ones. */
export function closeConversation(server: Companion, one: Account, other: Account): void {
  const conversation = conversationBetween(server, one, other);
  if (conversation) changeConversation(server, conversation, false);
}

export function leavePeople(server: Companion, account: Account): void {
  // Set before the conversations close, so that what the peers pull afterwards already shows a
  // deleted person.
  account.isDeleted = true;
  formerPeopleOf(server).push(account);
  for (const { people } of conversationsOf(server).values()) {
    if (people.includes(account)) closeConversation(server, ...people);
  }
}

export const socialRevision = (account: Account) => BigInt(changesOf(account).revision);

/**
 * Gives the stored array itself, not a copy, or an empty one for an unknown conversation.
 */
export const messagesOf = (server: Companion, conversationId: string) =>
  conversationsOf(server).get(conversationId)?.messages ?? [];

type Content = Pick<MessageInitShape<typeof SocialMessageSchema>, "kind" | "text" | "attachment" | "clientMessageId">;

/** Stores a message, once even if repeated, and gives the revision with which the sender's device gets it. */
export function writeSocially(server: Companion, sender: Account, conversationId: string, content: Content): number {
  const conversation = conversationsOf(server).get(conversationId);
  // An unknown conversation, one of other people and a closed one all get the same refusal.
  if (!conversation?.people.includes(sender) || !conversation.canSend) {
    throw refusal("social.friendRequired", Code.PermissionDenied);
  }
  const { messages, people } = conversation;
  // A message without a client id gets a fresh one, so that two such messages don't count as
  // repeats of each other.
  const clientMessageId = content.clientMessageId || server.newId();
  // A repeat stores and tells nothing. The current revision is no lower than that of the first
  // writing, so a device that pulls up to it has the message.
  if (messages.some((message) => message.clientMessageId === clientMessageId)) return changesOf(sender).revision;
  // The sequence starts at 1 in each conversation: with two messages stored, the next gets 3.
  const message = create(SocialMessageSchema, {
    ...content,
    id: server.newId(),
    clientMessageId,
    conversationId,
    senderId: actorOf(sender).id,
    createdAt: BigInt(Date.now()),
    sequence: BigInt(messages.length + 1),
  });
  messages.push(message);
  conversation.updatedAt = Date.now();
  // The message is noted last, so the sender's counter then stands at the message's own count,
  // which is returned below.
  noteSocialChange(conversation, conversationId, message.id);
  // Only the other person gets a notification counted; the sender's devices just learn that there
  // is something to pull.
  for (const reader of people) {
    if (reader === sender) server.tell(reader, { type: "resource_changed", resource: "social" });
    else countOneMore(server, reader, `social:${conversationId}`);
  }
  return changesOf(sender).revision;
}

export const social: Feature = {
  calls: {
    pullSocialSync({ revision }, { server, account }) {
      const changes = changesOf(account);
      // A map keeps an id in its first place even when its count rises, so the changes must be
      // sorted before they are cut into batches. With 45 ids at counts 1 to 45, pulls from 0 bring
      // 1 to 20, 21 to 40 and 41 to 45.
      const newer = [...changes.at].filter(([, at]) => at > revision).sort(([, a], [, b]) => a - b);
      const batch = newer.slice(0, BATCH);
      const mine = [...conversationsOf(server).values()].filter(({ people }) => people.includes(account));
      const messages = mine.flatMap((conversation) => conversation.messages);
      const ids = new Set(batch.map(([id]) => id));
      // A message comes with its conversation, so that the device can say whose it is.
      for (const { id, conversationId } of messages) if (ids.has(id)) ids.add(conversationId);
      // The revision is the count of the last change in the batch, not the newest one, or the
      // device would skip the rest. With nothing newer it is the current count.
      return {
        conversations: mine
          .filter(({ id }) => ids.has(id))
          .map(({ id, people, canSend, updatedAt }) => ({
            id,
            canSend,
            updatedAt: BigInt(updatedAt),
            myActorId: actorOf(account).id,
            peer: actorOf(people.find((person) => person !== account)!),
          })),
        messages: messages.filter(({ id }) => ids.has(id)),
        revision: BigInt(batch.at(-1)?.[1] ?? changes.revision),
        hasMore: newer.length > BATCH,
      };
    },
    sendSocialMessage({ conversationId, clientMessageId, content }, { server, account }) {
      const write = (message: Content) => ({
        requiredRevision: BigInt(writeSocially(server, account, conversationId, { ...message, clientMessageId })),
      });
      if (content.case === "text") return write({ kind: "text", text: content.value });
      if (content.case === "image" || content.case === "voice") {
        return write({ kind: content.case, attachment: keepSocialFile(server, content.value) });
      }
      // Stickers come from the sender's own files, which the peer can't download, so the content
      // is copied to the social files.
      const sticker = content.case === "stickerId" ? account.files.get(content.value) : undefined;
      if (!sticker) throw refusal("social.notFound", Code.NotFound);
      // The second half of the type becomes the ending: "image/png" gives "sticker.png".
      const fileName = `sticker.${sticker.mimeType.split("/")[1]}`;
      return write({ kind: "sticker", attachment: keepSocialFile(server, { ...sticker, fileName }) });
    },
  },
  downloads: {
    "social/attachments": (query, { server }) => socialFiles(server).get(query.get("attachment_id") ?? ""),
    "social/avatars"(query, { server }) {
      const person = personOf(server, query.get("actor_id") ?? "");
      return person?.files.get(query.get("avatar_ref") ?? "");
    },
  },
};

/** Unlike an account's own files, these are there for everyone. */
const socialFiles = keptWith((_server: Companion) => new Map<string, StoredFile>());

interface SocialFile extends StoredFile {
  /** The sending device's own id for the file, under which that device already has it. */
  id?: string;
  fileName: string;
  durationMs?: number;
}

export function keepSocialFile(server: Companion, file: SocialFile) {
  const { fileName, mimeType, content, durationMs } = file;
  const known = socialFiles(server);
  // The device's id is used only while it is free. Otherwise the file gets a new id, so an
  // attachment sent earlier is never replaced.
  const id = file.id && !known.has(file.id) ? file.id : server.newId();
  known.set(id, { mimeType, content });
  return { id, fileName, mimeType, durationMs, size: BigInt(content.length), sha256: sha256(content) };
}
