import { not, type SQL } from "drizzle-orm";
import { isOneOf } from "./conditions";
import type { beings, chats } from "./schema";
import { companionDatabase } from ".";

/** The condition for rows that come from now on: how to see what a call has made, though its answer got lost. */
export async function isNewIn(table: typeof beings | typeof chats): Promise<SQL> {
  const known = await companionDatabase.db.select({ id: table.id }).from(table);
  return not(
    isOneOf(
      table.id,
      known.map(({ id }) => id),
    ),
  );
}
