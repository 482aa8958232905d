import { fromJson, type JsonObject } from "@bufbuild/protobuf";
import { AccountGrowthSchema } from "@/core/rpc/gen/companion/v1/companion_pb";
import { sha256, type Account } from "./account";
import type { Companion, Content, Received } from "./companion";
import type { Fault } from "./faults";
import { compatibility, deleteAccount, sentCode } from "./features/auth";
import { createBeing, createFirstBeings, voiceNames } from "./features/beings";
import { defaultBridgePrompts, LOCAL_TERMINAL, offerTerminal } from "./features/bridge";
import { scripts } from "./features/chats";
import { publishSettings } from "./features/clientSettings";
import { cutLinks, designerPace } from "./features/designer";
import { askForFriendship, befriend } from "./features/friends";
import { changeGrowth } from "./features/growth";
import { remember } from "./features/hippocampus";
import { thinking } from "./features/hippocampus/state";
import { lacksWebsite } from "./features/legacy";
import { feedbackLogsOf, writeLetter, type Letter } from "./features/mailbox";
import { countUnseen, notify } from "./features/notifications";
import { seenResponses } from "./features/phone";
import { askToBeFriends, planPhoneLife, welcome, type PhoneEvent } from "./features/phone/life";
import { phoneScripts, writeBurst, type PhoneBurst } from "./features/phone/writing";
import { publishComment, publishPost } from "./features/plaza";
import type { ReplyScript } from "./features/replies";
import { collectedLogs, requestLog } from "./features/reports";
import { addCard, pace } from "./features/roleplay/theater";
import { publishFile, wearSkin } from "./features/skins";
import { messagesOf, writeSocially } from "./features/social";
import { startSurvey } from "./features/survey";
import { pullLimits } from "./features/sync";
import { moveResonance } from "./features/wallet/balance";
import { checkIn } from "./features/wallet/checkIn";
import { acceptInvitation } from "./features/wallet/invitations";
import { publishPresets } from "./presets";
import type { BeingRecord, ChatRecord, Collection, MessageRecord, Records, UserRecord } from "./records";

interface Sockets {
  closeSockets(account: Account, code?: number, reason?: string): void;
}

/**
 * Functions by which tests and developers change the server behind the app's back. All arguments and results are plain
 * JSON, so that browser tests can use the same functions: POST /control/<name> with the list of arguments.
 */
export function createControl(server: Companion, sockets: Sockets) {
  function requireAccount(userId: string): Account {
    const account = server.accounts.get(userId);
    if (!account) throw new Error(`No account ${userId}`);
    return account;
  }

  return {
    // Trouble
    fault: (fault: Fault) => server.faults.plan(fault),
    clearFaults: () => server.faults.clear(),
    /** Without a code the connection breaks off, as when a phone loses its network. */
    closeSockets: (userId: string, code?: number, reason?: string) =>
      sockets.closeSockets(requireAccount(userId), code, reason),
    expireTokens: (userId: string) => server.sessions.expireAccessTokens(requireAccount(userId)),
    /** Limits how many revisions a device gets with one pull; with 0 it gets nothing new. */
    limitPulls: (userId: string, revisions: number) => void (pullLimits(requireAccount(userId)).revisions = revisions),
    requireAppVersion: (version: string) => void (compatibility(server).minimumSupportedAppVersion = version),

    // Data
    /** An account that has finished onboarding, unless its values say otherwise. */
    createAccount(values: Partial<UserRecord> & { password?: string } = {}) {
      const { password = "secret-password", ...user } = values;
      const email = user.email ?? `person-${server.accounts.size + 1}@ostrel.local`;
      const account = server.addAccount(password, { email, app_onboarding_completed_at: Date.now(), ...user });
      createFirstBeings(server, account);
      return { userId: account.id, email, password };
    },
    /** From now on, signing in to this account gives no access to the earlier website. */
    withoutWebsite: (userId: string) => void (lacksWebsite(requireAccount(userId)).isTrue = true),
    deleteAccount: (userId: string) => deleteAccount(server, requireAccount(userId)),
    addBeing: (userId: string, values: Partial<BeingRecord> = {}) =>
      createBeing(server, requireAccount(userId), values),
    /** Adds a chat, its messages oldest first and a minute apart. Plain texts come from user and being in turn. */
    addChat(
      userId: string,
      beingId: string,
      messages: (string | Partial<MessageRecord>)[],
      values: Partial<ChatRecord> = {},
    ) {
      const account = requireAccount(userId);
      const now = values.updated_at ?? Date.now();
      const id = server.newId();
      const records = messages.map((given, place): MessageRecord => ({
        id: server.newId(),
        being_id: beingId,
        chat_id: id,
        role: place % 2 === 0 ? "user" : "assistant",
        text: "",
        created_at: now - (messages.length - 1 - place) * 60_000,
        ...(typeof given === "string" ? { text: given } : given),
      }));
      const chat: ChatRecord = {
        id,
        being_id: beingId,
        title: records[0]?.text.slice(0, 16) ?? "",
        memory_level: "medium",
        last_seen_message_id: Number(records.at(-1)?.id ?? 0),
        created_at: records[0]?.created_at ?? now,
        updated_at: now,
        ...values,
      };
      account.change((write) => {
        write.put("chats", chat);
        for (const record of records) write.put("messages", record);
      });
      return { ...chat, messageIds: records.map((record) => record.id) };
    },
    /** Adds a file. Its id can be used as reference of an avatar, a background, a sticker or an attachment. */
    addFile(userId: string, mimeType: string, base64: string) {
      const content = Buffer.from(base64, "base64");
      const id = server.newId();
      requireAccount(userId).files.set(id, { mimeType, content });
      return {
        id,
        client_attachment_id: `file-${id}`,
        mime_type: mimeType,
        size: content.length,
        content_sha256: sha256(content),
      };
    },
    /** Any change of an account's records, as one revision. */
    write(
      userId: string,
      puts: { [Name in Collection]?: Records[Name][] },
      removes: { [Name in Collection]?: string[] } = {},
    ) {
      const revision = requireAccount(userId).change((write) => {
        for (const [collection, records] of Object.entries(puts) as [Collection, Records[Collection][]][]) {
          for (const record of records) write.put(collection, record);
        }
        for (const [collection, ids] of Object.entries(removes) as [Collection, string[]][]) {
          for (const id of ids) write.remove(collection, id);
        }
      });
      return Number(revision);
    },
    /** Replaces the account's growth: its level, what it has unlocked and what is worn. */
    setGrowth: (userId: string, growth: JsonObject) =>
      void changeGrowth(server, requireAccount(userId), fromJson(AccountGrowthSchema, growth)),
    /** Starts a short survey for everyone, or ends it. */
    startSurvey: (enabled = true) => startSurvey(server, enabled),
    /** A letter from the service, unread; its body is markdown. Gives its id. */
    writeLetter: (userId: string, letter: Letter) => String(writeLetter(server, requireAccount(userId), letter)),
    /** Gives Resonance, or takes it with a negative amount, now or at an earlier time. */
    moveResonance: (userId: string, amount: number, details?: { source?: string; time?: number }) =>
      moveResonance(server, requireAccount(userId), BigInt(amount), details),
    checkIn: (userId: string, time?: number) => checkIn(server, requireAccount(userId), time),
    /** Acts as if the second user had signed up with the first user's invitation code. */
    invite: (userId: string, invitedId: string) =>
      acceptInvitation(server, requireAccount(userId), requireAccount(invitedId)),
    /** Adds to what a being remembers. `source` names the chat that the memory comes from. */
    remember: (userId: string, beingId: string, text: string, source?: string) =>
      remember(requireAccount(userId), beingId, server.newId(), text, source),
    /** A character card on the account's shelf; gives its id. */
    addRoleplayCard: (userId: string, base64: string) =>
      addCard({ server, account: requireAccount(userId) }, Buffer.from(base64, "base64")).id,
    /** Makes two users friends, and gives the id of their conversation. */
    befriend: (userId: string, otherId: string) => befriend(server, requireAccount(userId), requireAccount(otherId)),
    askForFriendship: (userId: string, otherId: string) =>
      askForFriendship(server, requireAccount(userId), requireAccount(otherId)),
    writeSocially: (userId: string, conversationId: string, text: string) =>
      writeSocially(server, requireAccount(userId), conversationId, { kind: "text", text }),
    socialMessages: (conversationId: string) =>
      messagesOf(server, conversationId).map(({ id, text }) => ({ id, text })),
    /**
     * Publishes a post and gives its id. A `language` limits the post to users whose app is in that language. Pictures
     * are PNG or WebP files in base64.
     */
    publishPost: (userId: string, text: string, pictures: string[] = [], hoursAgo = 0, language?: string) => {
      const images = pictures.map((picture) => {
        const type = picture.startsWith("UklGR") ? "webp" : "png";
        return { fileName: `picture.${type}`, mimeType: `image/${type}`, content: Buffer.from(picture, "base64") };
      });
      return publishPost(server, requireAccount(userId), { text, images }, Date.now() - hoursAgo * 3_600_000, language)
        .id;
    },
    publishComment: (userId: string, postId: string, text: string) =>
      publishComment(server, requireAccount(userId), postId, { text, images: [] }).id,
    /** Offers a terminal that can be paired with a being; gives the pairing code. */
    offerTerminal: () => offerTerminal(server, LOCAL_TERMINAL).pairingCode,
    /** Lets users pair terminals and read the relayed messages. */
    openBridge: () =>
      publishSettings(server, {
        ostrelBridgeEnabled: true,
        ostrelBridgeHistoryEnabled: true,
        ostrelBridgePrompts: defaultBridgePrompts,
      }),
    newId: () => server.newId(),

    // What the server says
    /** How long the server thinks at each stage of a memory change, in milliseconds. */
    setThinkingPace: (stage: number) => void Object.assign(thinking(server), { stage }),
    /** How fast the theater writes and paints, in milliseconds. */
    setStoryPace: (values: Partial<ReturnType<typeof pace>>) => void Object.assign(pace(server), values),
    /** How fast the skin designer writes, in milliseconds for each piece of a sentence. */
    setDesignerPace: (piece: number) => void (designerPace(server).piece = piece),
    /** Breaks off every link between the account's devices and the skin designer. */
    cutStudioLinks: (userId: string) => cutLinks(server, requireAccount(userId)),
    script: (userId: string, ...replies: ReplyScript[]) => void scripts(requireAccount(userId)).push(...replies),
    // The phone
    scriptPhone: (userId: string, ...bursts: PhoneBurst[]) => void phoneScripts(requireAccount(userId)).push(...bursts),
    /** A being writes on its own; settles when it has finished. */
    writeOnPhone: (userId: string, beingId: string, burst: PhoneBurst) =>
      writeBurst(server, requireAccount(userId), beingId, burst),
    askToBeFriends: (userId: string, name: string) => askToBeFriends(server, requireAccount(userId), { name }),
    /** From now on, beings write first to users who have finished onboarding. Times are in seconds. */
    welcomeNewcomers: (times?: Parameters<typeof welcome>[1]) => welcome(server, times),
    /** Lets a being talk in one of the voices that the server knows. */
    giveVoice: (userId: string, beingId: string, voice: string) =>
      void voiceNames(requireAccount(userId)).set(beingId, voice),
    planPhoneLife: (userId: string, events: PhoneEvent[]) => planPhoneLife(requireAccount(userId), events),
    seenOnPhone: (userId: string, beingId: string) => [...(seenResponses(requireAccount(userId)).get(beingId) ?? [])],

    send: (userId: string, content: Content) => server.tell(requireAccount(userId), content),
    /** Whole sections of the client settings, for one account or for everyone. */
    publishSettings: (sections: JsonObject, userId?: string) =>
      publishSettings(server, sections, userId ? requireAccount(userId) : undefined),
    /** A file that everyone can fetch by the digest of its content. */
    publishFile: (mimeType: string, base64: string) => publishFile(server, mimeType, Buffer.from(base64, "base64")),
    /** The ready-made skins, for everyone. */
    publishPresets: () => publishPresets(server),
    /** Makes the account wear a new skin. "skin.tsx" exports its slots, and can import the built-in look's files. */
    wearSkin: (userId: string, name: string, files: Record<string, string>) =>
      wearSkin(server, requireAccount(userId), name, files),
    countUnseen: (userId: string, key: string, count: number) =>
      countUnseen(server, requireAccount(userId), key, count),
    notify: (userId: string, title: string, body: string) => notify(server, requireAccount(userId), title, body),
    collectedLogs: (userId: string) => collectedLogs(requireAccount(userId)),
    /** The logs that came with letters to the service. */
    feedbackLogs: (userId: string) => feedbackLogsOf(requireAccount(userId)),
    requestLog: (userId: string, logDate: string) => requestLog(server, requireAccount(userId), logDate),

    // What the server knows
    code: (recipient: string) => sentCode(server, recipient),
    revision: (userId: string) => requireAccount(userId).ledger.revision,
    records: <Name extends Collection>(userId: string, collection: Name): Records[Name][] =>
      requireAccount(userId).ledger.all(collection),
    /** What devices sent, oldest first; calls of people who aren't signed in have no user id. */
    received: (name?: string, userId?: string): Received[] =>
      server.received.filter((one) => (!name || one.name === name) && (!userId || one.userId === userId)),
  };
}

export type Control = ReturnType<typeof createControl>;
