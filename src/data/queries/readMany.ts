import { sql, type SQLWrapper, type Subquery } from "drizzle-orm";
import { companionDatabase } from "@/data/database";

/** Reads rows as one value: the database takes far longer to hand over thousands of rows than to find them. */
export async function readMany<Row>(query: { execute(): Promise<Row[]>; as(alias: string): Subquery }): Promise<Row[]> {
  const rows = query.as("rows") as Subquery & Record<string, SQLWrapper>;
  const fields = Object.keys(rows._.selectedFields).map((field) => sql`${field}, ${rows[field]}`);
  const json = sql<string>`json_group_array(json_object(${sql.join(fields, sql`, `)}))`;
  const [all] = await companionDatabase.db.select({ json }).from(rows);
  return JSON.parse(all!.json) as Row[];
}
