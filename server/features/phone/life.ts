import { setTimeout as sleep } from "node:timers/promises";
import type { Account } from "../../account";
import type { Companion } from "../../companion";
import { keptWith } from "../../feature";
import { createBeing } from "../beings";
import { countOneMore } from "../notifications";
import type { PhoneBurst } from "./answers";
import { writeBurst } from "./writing";

/** Something that happens by itself, so many seconds after the account was first opened. */
export type PhoneEvent = { afterSeconds: number } & (
  { beingId: string; burst: PhoneBurst } | { stranger: { name: string; description: string } }
);

const plans = keptWith((_account: Account) => ({ events: [] as PhoneEvent[], begun: false }));

export const planPhoneLife = (account: Account, events: PhoneEvent[]) => void plans(account).events.push(...events);

/** The beings don't wait for someone to write first, but there must be someone to read it. */
export function beginPhoneLife(server: Companion, account: Account): void {
  const plan = plans(account);
  if (plan.begun) return;
  plan.begun = plan.events.length > 0;
  for (const event of plan.events) {
    void sleep(event.afterSeconds * 1000, undefined, { ref: false }).then(() => {
      if ("burst" in event) return writeBurst(server, account, event.beingId, event.burst);
      askToBeFriends(server, account, event.stranger);
    });
  }
}

/** A new being stands among the contacts, and can be written to once the user has accepted it. */
export function askToBeFriends(server: Companion, account: Account, being: { name: string; description?: string }) {
  const current = account.ledger.all("beings").find(({ is_current }) => is_current);
  const { id, name } = createBeing(server, account, { ...being, phone_friend_status: "pending" });
  account.change((write) => {
    // It hasn't been chosen by anyone yet.
    const created = account.ledger.find("beings", id)!;
    write.put("beings", { ...created, is_current: false });
    if (current) write.put("beings", { ...current, is_current: true });
    write.put("phone_mode_messages", {
      id: `friend_request:${id}`,
      being_id: id,
      kind: "friend_request",
      version: 1,
      role: "assistant",
      text: "",
      payload_json: JSON.stringify({ being_name: name }),
      created_at: Date.now(),
    });
  });
  countOneMore(server, account, `being:${id}`);
  return id;
}
