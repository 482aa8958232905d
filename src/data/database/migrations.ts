/*
 * Brings a database file to the current schema and writes the reached versions into the file:
 * user_version for the tables, application_id for the indexes. migrate compares both with the
 * constants and returns at once if they match. Otherwise it collects statements and runs them as
 * one script: a new file gets whole tables, a stored one the steps after its version, and both get
 * the indexes they lack. The steps hold only names, which definitionsOf turns into SQL with the
 * help of the schema. A new column or table therefore needs a step here and a higher
 * DATABASE_VERSION, or stored databases won't get it.
 */
import { sql, type SQLWrapper } from "drizzle-orm";
import { getTableConfig, SQLiteAsyncDialect } from "drizzle-orm/sqlite-core";
import type { SqlConnection } from "@/platform/sql";
import { companionDBSchema, defaultLiteral, tableNames, type TableName } from "./schema";
import { DATABASE_VERSION, INDEXES_VERSION } from "./version";

/**
 * What a version added. Types, defaults and indexes come from the current schema, since no column ever changed them.
 */
type Step = { create: TableName; columns: string[] } | { add: string[]; to: TableName };

/**
 * The id column isn't listed: statementsOf puts it in front.
 */
const create = (table: TableName, ...columns: string[]): Step => ({ create: table, columns });
const add = (table: TableName, ...columns: string[]): Step => ({ add: columns, to: table });

/** Version 4 is the oldest that can be brought up to date. */
const OLDEST_VERSION = 4;

/**
 * Keyed by the version that the steps lead to. A create lists just the columns of its own version,
 * and later ones come as an add: users starts in version 8 and gets avatar_ref in version 20.
 * Naming such a column in both places would make the add fail for databases older than the create.
 */
const companionDBMigrations: Record<number, Step[]> = {
  5: [add("chats", "title_icon")],
  6: [add("chats", "memory_level")],
  7: [add("messages", "client_message_id")],
  8: [
    create(
      "users",
      "email",
      "phone",
      "time_zone",
      "preferred_name",
      "preference_text",
      "share_preferences_with_beings",
      "app_onboarding_completed_at",
      "legacy_account",
    ),
    add("beings", "chat_background_ref", "chat_background_focal_x", "chat_background_focal_y", "chat_background_zoom"),
  ],
  9: [
    create(
      "models",
      "display_name",
      "provider",
      "vision",
      "user_price_currency",
      "user_uncached_input_price_per_million",
      "user_output_price_per_million",
    ),
  ],
  10: [
    add("beings", "reasoning_option"),
    add("models", "reasoning_allowed_options_json", "reasoning_default_option"),
    add("messages", "thinking", "thinking_duration_ms", "recall_count"),
  ],
  11: [add("messages", "memory_level")],
  12: [add("chats", "legacy_import_state")],
  13: [add("users", "allow_historical_message_editing")],
  14: [add("users", "minor_mode_enabled", "minor_mode_password_configured")],
  15: [add("models", "international_only")],
  16: [add("users", "chat_bubble_skin")],
  17: [create("phone_mode_messages", "being_id", "role", "text", "created_at")],
  18: [add("models", "show_limited_free_tag")],
  19: [add("models", "model_group")],
  20: [add("users", "avatar_ref")],
  21: [add("messages", "model_display_name")],
  22: [add("beings", "phone_friend_status"), add("phone_mode_messages", "kind", "version", "payload_json")],
  23: [add("users", "beta_partner")],
  24: [add("beings", "chat_background_surface_transparency")],
  25: [add("users", "proactive_messages_disabled")],
  26: [add("messages", "caption_error_code", "caption_request_id")],
  27: [create("phone_stickers", "mime_type", "created_at")],
  28: [create("being_stickers", "being_id", "mime_type", "created_at")],
  29: [add("messages", "asr_error_code", "asr_request_id")],
  30: [add("users", "minor_mode_prompt_pending")],
  31: [add("beings", "ostrel_bridge")],
  32: [add("users", "minor_mode_prompt_backfilled")],
  33: [
    create("social_conversations", "payload_json", "updated_at"),
    create("social_messages", "conversation_id", "sender_id", "client_message_id", "sequence", "payload_json"),
  ],
  34: [
    create("sync_collection_states", "revision"),
    create("ui_skins", "name", "project_json", "revision", "valid", "updated_at"),
    create("ui_skin_selection", "skin_id", "revision", "project_json"),
  ],
  35: [add("ui_skins", "requested_environments_json")],
};

/** Brings a new or stored database to the current version, in one transaction. */
export async function migrate(connection: SqlConnection): Promise<void> {
  const versions = "select user_version, application_id from pragma_user_version, pragma_application_id";
  const [stored, storedIndexes] = (await connection.all(versions))[0] as [number, number];
  if (stored === DATABASE_VERSION && storedIndexes === INDEXES_VERSION) return;
  // SQLite gives a file that has just been created the user_version 0.
  const isNew = stored === 0;
  // Thrown before anything is changed. The caller takes it as a database that can't be used and
  // replaces it.
  if (!isNew && (stored < OLDEST_VERSION || stored > DATABASE_VERSION)) {
    throw new Error(`database_version_unsupported:${stored}`);
  }
  // Indexes without a text are those SQLite makes for primary keys; they can't be dropped.
  const oldIndexes = await connection.all(
    "select name, sql from sqlite_schema where type = 'index' and sql is not null",
  );
  const indexes = tableNames.flatMap(createIndexes);
  // The order matters. A changed index keeps its name, so the old one must go before the new one
  // is made, and an index can only be made once its table and columns exist. The version numbers
  // are set inside the transaction, so a migration that fails leaves the old ones in place.
  const statements = [
    "begin immediate",
    // Indexes hold no data, so changed ones are simply deleted and made again, whatever the database's version was.
    ...oldIndexes.filter(([, text]) => !indexes.includes(text as string)).map(([name]) => `drop index "${name}"`),
    ...(isNew ? tableNames.map((table) => createTable(table)) : stepsAfter(stored).flatMap(statementsOf)),
    ...indexes.filter((index) => !oldIndexes.some(([, text]) => text === index)),
    `create table if not exists "local_values" ("key" text primary key not null, "value" text not null)`,
    `pragma user_version = ${DATABASE_VERSION}`,
    `pragma application_id = ${INDEXES_VERSION}`,
    "commit",
  ];
  // There is no rollback here: if a statement fails, the caller closes the connection, and SQLite
  // then undoes the open transaction.
  await connection.exec(statements.join(";\n"));
}

/**
 * A database of version 33 gets the steps of 34 and 35, and one of version 35 gets none, which
 * leaves only its indexes to compare. Object.entries gives whole-number keys in ascending order,
 * so steps run from old to new.
 */
function stepsAfter(stored: number): Step[] {
  return Object.entries(companionDBMigrations).flatMap(([version, steps]) => (Number(version) > stored ? steps : []));
}

function statementsOf(step: Step): string[] {
  if ("create" in step) return [createTable(step.create, ["id", ...step.columns])];
  // SQLite adds one column per statement, and accepts a "not null" column only with a default that
  // isn't null.
  return definitionsOf(step.to, step.add).map((definition) => `alter table "${step.to}" add column ${definition}`);
}

/**
 * Without a list of columns, the table gets all that the current schema has.
 */
function createTable(table: TableName, columns?: string[]): string {
  return `create table "${table}" (${definitionsOf(table, columns).join(", ")})`;
}

/**
 * The columns come in the schema's order, whatever the order of the names. A name that the schema
 * lacks yields nothing, so names in the steps must match the schema's exactly.
 */
function definitionsOf(table: TableName, names?: string[]): string[] {
  const { columns } = getTableConfig(companionDBSchema.tables[table]);
  return columns
    .filter(({ name }) => !names || names.includes(name))
    .map((column) => {
      // The title of a chat, for example, becomes: "title" text not null default ''.
      const parts = [`"${column.name}"`, column.getSQLType()];
      if (column.primary) parts.push("primary key");
      if (column.notNull) parts.push("not null");
      if (column.hasDefault) parts.push(`default ${defaultLiteral(column)}`);
      return parts.join(" ");
    });
}

/** The statements are written exactly as SQLite stores them, so that unchanged indexes are recognized by their text. */
function createIndexes(table: TableName): string[] {
  // Spacing, quotes and capitals count: a text that differs from the stored one in any of them has
  // the index dropped and built again.
  return getTableConfig(companionDBSchema.tables[table]).indexes.map(({ config }) => {
    const indexed = config.columns.map(expressionText).join(", ");
    const condition = config.where ? ` where ${expressionText(config.where)}` : "";
    return `CREATE INDEX "${config.name}" on "${table}" (${indexed})${condition}`;
  });
}

/** A column or an expression as an index writes it: without the table's name. */
function expressionText(expression: SQLWrapper): string {
  // Only the text is used and the parameters are dropped, so an index's expression must contain
  // its constants itself.
  const { sql: text } = new SQLiteAsyncDialect().sqlToQuery(sql`${expression}`);
  // "messages"."chat_id" becomes "chat_id". The name is removed only where another quoted name
  // follows the dot.
  return text.replace(/"\w+"\.(?=")/g, "");
}
