/*
 * Handles the user's side of the phone chat: sending, withdrawing, regenerating, accepting a
 * friend and reporting what was seen. A sent message goes through `store`, which checks the
 * friendship, builds or reuses a record, saves it, settles payment and invitation, and then lets
 * `answer` start the being's reply. The reply is written in the background by `writeBurst`, bubble
 * by bubble, so calls return before it is finished. Messages live in the account's ledger, and
 * replies are recognised there by the id that their bubbles share.
 */
import { Code } from "@connectrpc/connect";
import type { PhoneUpload, SendPhoneMessageRequest } from "@/core/rpc/gen/companion/v1/companion_pb";
import { sha256, type Account } from "../../account";
import { keptWith, refusal, type Caller, type Feature } from "../../feature";
import { isChinese } from "../../language";
import type { PhoneMessageRecord } from "../../records";
import { requireBeing } from "../beings";
import { payForMessage } from "../growth";
import { answerIn, greetingOf } from "../talk/conversations";
import { activateInvitation } from "../wallet/invitations";
import { beginPhoneLife } from "./life";
import { payloadOf, phoneMessagesOf, putMessage, replyIdOf, requirePhoneMessage, withPayload } from "./records";
import { burstOf, phoneScripts, stopWriting, writeBurst } from "./writing";

const WITHDRAWABLE_MS = 10 * 60 * 1000;

/** What the user has seen of each being, as the device reports it. */
export const seenResponses = keptWith((_account: Account) => new Map<string, Set<string>>());

/** The latest text of the conversation, or else the being's name: it shows which language the two speak. */
const talkWith = (account: Account, beingId: string) =>
  phoneMessagesOf(account, beingId).findLast(({ text }) => text)?.text ?? requireBeing(account, beingId).name;

const kinds = { image_message: "picture", voice_message: "voice", sticker_message: "sticker" } as const;

/** Lets the being answer a message, or begin when there is none. With `again`, it finds other words. */
function answer({ server, account }: Caller, beingId: string, message?: PhoneMessageRecord, again = false): void {
  const say = () => {
    if (!message) return greetingOf(account, beingId);
    const kind = kinds[message.kind as keyof typeof kinds];
    return answerIn(account, beingId, beingId, { text: message.text, kind }, again);
  };
  // A planned burst goes first and is used up; `say` runs only when none is left. `writeBurst`
  // isn't awaited, and it stops whatever the being was still writing.
  void writeBurst(server, account, beingId, phoneScripts(account).shift() ?? burstOf(say()));
}

function saveUpload(account: Account, beingId: string, kind: "image" | "voice", given: PhoneUpload) {
  const { clientAttachmentId, ...upload } = given;
  const { mimeType, content, durationMs } = upload;
  // The id is both the key in `account.files` and, through `store`, the id of a new message.
  const id = `phone-image:${clientAttachmentId}`;
  account.files.set(id, { mimeType, content });
  const name = `${kind}-${clientAttachmentId}`;
  const attachment = {
    id,
    client_attachment_id: clientAttachmentId,
    file_name: upload.fileName || name,
    mime_type: mimeType,
    size: content.length,
    content_sha256: sha256(content),
    ...(durationMs && { duration_ms: durationMs }),
  };
  // Rounded up: 2300 ms is told as 3 seconds.
  const seconds = Math.ceil(durationMs / 1000);
  const transcript = isChinese(talkWith(account, beingId)) ? `（${seconds} 秒的语音）` : `(${seconds} s of speech)`;
  // For an image this is false, and spreading false into the payload adds nothing.
  const spoken = kind === "voice" && { duration_ms: durationMs, transcript };
  return { id, payload: { image_name: name, status: "ready", attachment, ...spoken } };
}

/** A message sent again keeps its row and takes the new request's id. */
function storedAgain(account: Account, request: SendPhoneMessageRequest): PhoneMessageRecord | undefined {
  const name = request.retryImageName || request.retryVoiceName;
  if (!name) return undefined;
  // `saveUpload` puts a voice message's name under `image_name` as well, so one search finds both
  // kinds.
  const failed = phoneMessagesOf(account, request.beingId).find((message) => payloadOf(message).image_name === name);
  if (!failed) throw refusal("phone.messageNotFound", Code.NotFound);
  const changes = { client_message_id: request.clientMessageId, status: "ready", error_code: "", failure: undefined };
  // A voice message moves to the present and so to the end of the conversation; a picture keeps
  // its place.
  const created_at = request.retryVoiceName ? Date.now() : failed.created_at;
  return { ...withPayload(failed, changes), created_at };
}

function store(caller: Caller, request: SendPhoneMessageRequest): void {
  const { server, account } = caller;
  const { beingId, clientMessageId, stickerId, text, quoteText, quoteRole, image, voice } = request;
  if (requireBeing(account, beingId).phone_friend_status === "pending") throw refusal("phone.friendRequired");
  const common = { being_id: beingId, version: 1, role: "user", created_at: Date.now() } as const;
  const record = (id: string, kind: string, payload: object): PhoneMessageRecord => {
    const payload_json = JSON.stringify({ client_message_id: clientMessageId, ...payload });
    // Only text messages keep their text; `talkWith` skips the empty ones when it looks for the
    // language.
    return { ...common, id, kind, text: kind === "text_message" ? text : "", payload_json };
  };
  const media = image
    ? saveUpload(account, beingId, "image", image)
    : voice && saveUpload(account, beingId, "voice", voice);
  const message =
    storedAgain(account, request) ??
    (media
      ? record(media.id, image ? "image_message" : "voice_message", media.payload)
      : stickerId
        ? record(server.newId(), "sticker_message", { sticker_id: stickerId })
        : record(server.newId(), "text_message", { quote_text: quoteText, quote_role: quoteRole }));
  putMessage(account, message);
  payForMessage(server, account);
  activateInvitation(server, account);
  answer(caller, beingId, message);
}

/** The bubbles of the latest reply; none if the user has written since. */
function latestReply(account: Account, beingId: string): PhoneMessageRecord[] {
  const messages = phoneMessagesOf(account, beingId);
  const last = messages.at(-1);
  if (last?.role !== "assistant" || last.kind === "friend_request") return [];
  // A reply with the id `7` has the bubbles `7` and `7:reply:000002`; both are cut to `7`.
  return messages.filter((message) => replyIdOf(message) === replyIdOf(last));
}

export const phone: Feature = {
  greeting({ server, account }) {
    // Runs at each connection, but `beginPhoneLife` starts the planned events only once.
    beginPhoneLife(server, account);
    return {};
  },
  calls: {
    async sendPhoneMessage(request, caller) {
      await caller.account.once(request.clientMessageId, () => store(caller, request));
      return {};
    },
    withdrawPhoneMessage({ beingId, messageId, clientMessageId, displayedResponseIds }, { account }) {
      const message = requirePhoneMessage(account, beingId, messageId, clientMessageId);
      if (Date.now() - message.created_at > WITHDRAWABLE_MS) throw refusal("phone.withdrawExpired");
      // Otherwise, bubbles still on their way would arrive after the withdrawal.
      stopWriting(account, beingId);
      // The being's answers to this message that the user hasn't seen are removed, too.
      const unread = phoneMessagesOf(account, beingId).filter(
        ({ role, created_at, id }) =>
          role === "assistant" &&
          created_at > message.created_at &&
          !displayedResponseIds.includes(`message:${replyIdOf({ id })}`),
      );
      // `unread` holds whatever the being sent after this message, even in answer to a later one.
      // A reply counts as seen as a whole, by its shared id. The withdrawal and the removals go
      // into one change, so that one revision covers both.
      const requiredRevision = account.change((write) => {
        // The row stays as a withdrawn message; with its text emptied, `talkWith` passes over it.
        write.put("phone_mode_messages", { ...withPayload(message, { withdrawn: true }), text: "" });
        for (const { id } of unread) write.remove("phone_mode_messages", id);
      });
      return { requiredRevision };
    },
    checkPhoneReplyRegeneration: ({ beingId, messageId }, { account }) => ({
      available: latestReply(account, beingId).some(({ id }) => id === messageId),
    }),
    regeneratePhoneReply({ beingId, messageId, requestId }, caller) {
      const { account } = caller;
      return account.once(requestId, () => {
        const reply = latestReply(account, beingId);
        // Any bubble of the latest reply may be named, and the whole reply is replaced. Once the
        // user has written again, the list is empty and the call is refused.
        if (!reply.some(({ id }) => id === messageId)) throw refusal("phone.regenerateUnavailable");
        const requiredRevision = account.change((write) => {
          for (const { id } of reply) write.remove("phone_mode_messages", id);
        });
        // If the ledger has no message from the user, there is no question and the being greets
        // instead.
        const question = phoneMessagesOf(account, beingId).findLast(({ role }) => role === "user");
        answer(caller, beingId, question, true);
        return { requiredRevision };
      });
    },
    acceptPhoneFriend({ beingId }, caller) {
      const { account } = caller;
      const being = requireBeing(account, beingId);
      const requiredRevision = account.change((write) =>
        write.put("beings", { ...being, phone_friend_status: "friend", updated_at: Date.now() }),
      );
      // `being` was read before the change, so it still has the old status: accepting a second
      // time brings no second greeting.
      if (being.phone_friend_status === "pending") answer(caller, beingId);
      return { requiredRevision };
    },
    acknowledgePhoneResponses({ beingId, responseIds }, { account }) {
      const seen = seenResponses(account);
      // New ids join the earlier ones, and the set drops repeats.
      seen.set(beingId, new Set([...(seen.get(beingId) ?? []), ...responseIds]));
      return {};
    },
  },
};
