import { getTableColumns } from "drizzle-orm";
import type { JsonRecord } from "@/core/shared/json";
import type { SqlConnection } from "@/platform/sql";
import { companionDBSchema, defaultLiteral, tableNames, type TableName } from "./schema";

/** The changes of one table. Records are keyed by column name and written whole, whether the row exists or not. */
export interface CollectionChanges {
  created: JsonRecord[];
  updated: JsonRecord[];
  deleted: string[];
}

export type ChangeSet = Partial<Record<TableName, Partial<CollectionChanges>>>;

/** Large enough that a statement's fixed costs don't count, small enough to keep the text of one parameter modest. */
const ROWS_PER_STATEMENT = 2_000;

/** Applies a change set and returns the tables it touched. A row both written and deleted ends up deleted. */
export async function applyChangeSet(writer: SqlConnection, changes: ChangeSet): Promise<TableName[]> {
  const touched: TableName[] = [];
  for (const table of tableNames) {
    const { created = [], updated = [], deleted = [] } = changes[table] ?? {};
    const records = [...created, ...updated];
    for (let start = 0; start < records.length; start += ROWS_PER_STATEMENT) {
      const { columns, sql } = upsertOf(table);
      const rows = records
        .slice(start, start + ROWS_PER_STATEMENT)
        .map((record) => columns.map((name) => record[name]));
      await writer.run(sql, [rowsToJson(rows)]);
    }
    if (deleted.length > 0) {
      await writer.run(`delete from "${table}" where "id" in (select cast(value as text) from json_each(?))`, [
        JSON.stringify(deleted),
      ]);
    }
    if (records.length + deleted.length > 0) touched.push(table);
  }
  return touched;
}

/** SQLite ends a text at its first NUL character: the words behind it would be lost. */
function rowsToJson(rows: unknown[][]): string {
  const json = JSON.stringify(rows);
  if (!json.includes("\\u0000")) return json;
  return JSON.stringify(rows, (_, value: unknown) => (typeof value === "string" ? value.replaceAll("\0", "") : value));
}

const upserts = new Map<TableName, { columns: string[]; sql: string }>();

/**
 * One statement writes many rows from one JSON parameter: an array of rows, each the array of its columns' values.
 * Only the schema's own names reach the SQL text. A missing value becomes the column's default.
 */
function upsertOf(table: TableName) {
  const known = upserts.get(table);
  if (known) return known;
  const columns = Object.values(getTableColumns(companionDBSchema.tables[table]));
  const values = columns.map((column, position) => {
    const value = `cast(value ->> ${position} as ${column.getSQLType()})`;
    if (!column.hasDefault) return value;
    return `coalesce(${value}, ${defaultLiteral(column)})`;
  });
  const upsert = {
    columns: columns.map(({ name }) => name),
    // `jsonb_each` gives each row in binary form. From text, SQLite would parse the whole row again for every column.
    sql: `insert or replace into "${table}" (${columns.map(({ name }) => `"${name}"`).join(", ")})
      select ${values.join(", ")} from jsonb_each(?)`,
  };
  upserts.set(table, upsert);
  return upsert;
}
