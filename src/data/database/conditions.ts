import { sql, type AnyColumn, type SQL } from "drizzle-orm";

/** Like `inArray`, but for any number of values: SQLite limits the parameters of a statement. */
export function isOneOf(column: AnyColumn, values: Iterable<string>): SQL {
  return sql`${column} in (select value from json_each(${JSON.stringify([...values])}))`;
}
