import { keepsakeShareReference } from "@/conversation/keepsake/references";
import { orderPhoneMessages } from "@/conversation/phone/phoneMessageOrder";
import type { PhoneModeMessage } from "@/data/projections/phoneMessage";
import type { PendingPhoneMessage, PhoneSendFailure } from "@/data/realtime/phoneSendState";

type ById<Value> = Readonly<Record<string, Value>>;

type PhoneRowsInput = {
  userId: string;
  beingId: string;
  /** As stored on the device. */
  messages: readonly PhoneModeMessage[];
  /** The user's messages that aren't stored yet, and what went wrong, by client message id. */
  pending: ById<PendingPhoneMessage>;
  failed: ById<PhoneSendFailure>;
};

type DeliveryStatus = NonNullable<PhoneModeMessage["delivery_status"]>;

/** A row that looks the same keeps its record, so that it isn't drawn again. */
const marked = new WeakMap<PhoneModeMessage, Partial<Record<DeliveryStatus, PhoneModeMessage>>>();

function withStatus(message: PhoneModeMessage, delivery_status: DeliveryStatus): PhoneModeMessage {
  const known = marked.get(message) ?? {};
  marked.set(message, known);
  return (known[delivery_status] ??= { ...message, delivery_status });
}

/** Those of a being's stored messages that have a row. */
export const storedPhoneRows = (messages: readonly PhoneModeMessage[]) =>
  messages.filter(({ kind }) => kind !== "friend_request");

/**
 * What a conversation shows: each message once, whichever copies of it there are. The copy of a message on its way gives
 * way to the stored one, and both have the same key; a picture sent again takes the place of the one that failed.
 */
export function phoneRows({ userId, beingId, messages, pending, failed }: PhoneRowsInput): PhoneModeMessage[] {
  const stored = orderPhoneMessages(storedPhoneRows(messages));
  const storedIds = new Set(stored.map((message) => message.client_message_id));
  const onTheirWay = Object.values(pending).filter(
    (message) =>
      message.user_id === userId && message.being_id === beingId && !storedIds.has(message.client_message_id),
  );
  const withOverlay = stored.map((message) => {
    const { role, withdrawn, client_message_id: id } = message;
    if (role !== "user" || withdrawn || !id) return message;
    if (failed[id]) return withStatus(message, "failed");
    return pending[id]?.delivery_status === "sending" ? withStatus(message, "sending") : message;
  });
  if (onTheirWay.length === 0) return withOverlay;
  const replaced = new Set(onTheirWay.map(({ id }) => id));
  return orderPhoneMessages([...withOverlay.filter(({ id }) => !replaced.has(id)), ...onTheirWay]);
}

/** Whether the message can become part of a keepsake: words, or a picture, that the server has. */
export function canBeKept({ id, kind, withdrawn, attachment, image_status, delivery_status }: PhoneModeMessage) {
  const isOnItsWay = delivery_status === "sending" || delivery_status === "accepted";
  if (withdrawn || isOnItsWay || image_status === "abandoned") return false;
  const hasContent = kind === "text_message" || (kind === "image_message" && attachment !== undefined);
  return hasContent && keepsakeShareReference("phone", id) !== undefined;
}
