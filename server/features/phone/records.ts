import { Code } from "@connectrpc/connect";
import type { JsonRecord } from "@/core/shared/json";
import type { Account } from "../../account";
import { refusal } from "../../feature";
import type { PhoneMessageRecord } from "../../records";

export const payloadOf = ({ payload_json }: PhoneMessageRecord) => JSON.parse(payload_json) as JsonRecord;

export const withPayload = (record: PhoneMessageRecord, changes: JsonRecord): PhoneMessageRecord => ({
  ...record,
  payload_json: JSON.stringify({ ...payloadOf(record), ...changes }),
});

/** Oldest first. */
export const phoneMessagesOf = (account: Account, beingId: string): PhoneMessageRecord[] =>
  account.ledger
    .all("phone_mode_messages")
    .filter((message) => message.being_id === beingId)
    .sort((one, other) => one.created_at - other.created_at || (one.id < other.id ? -1 : 1));

export function requirePhoneMessage(account: Account, beingId: string, id: string, clientId = ""): PhoneMessageRecord {
  const found = phoneMessagesOf(account, beingId).find(
    (message) => message.id === id || (clientId !== "" && payloadOf(message).client_message_id === clientId),
  );
  if (!found) throw refusal("phone.messageNotFound", Code.NotFound);
  return found;
}

/** The bubbles of one reply share the id of the first, before ":reply:". */
export const replyIdOf = ({ id }: Pick<PhoneMessageRecord, "id">) => id.split(":reply:")[0]!;

/** Stores a message from or to a being, and moves the being to the top of the list of chats. */
export function putMessage(account: Account, record: PhoneMessageRecord): void {
  const beings = account.ledger.all("beings");
  const being = beings.find(({ id }) => id === record.being_id);
  account.change((write) => {
    write.put("phone_mode_messages", record);
    if (being && beings.some(({ updated_at }) => updated_at > being.updated_at)) {
      write.put("beings", { ...being, updated_at: Date.now() });
    }
  });
}
