import type { TableName } from "./schema";

type ChangeListener = (tables: ReadonlySet<string>) => void;
const changeListeners = new Set<ChangeListener>();

/** Tells observed queries that rows of these tables may have changed. */
export function announceTableChanges(tables: Iterable<TableName>): void {
  const changed = new Set<string>(tables);
  if (changed.size > 0) for (const listener of [...changeListeners]) listener(changed);
}

/** Calls the listener after every change that may have touched one of these tables. */
export function onTableChanges(tables: readonly TableName[], listener: () => void): () => void {
  const onChange: ChangeListener = (changed) => {
    if (tables.some((table) => changed.has(table))) listener();
  };
  changeListeners.add(onChange);
  return () => changeListeners.delete(onChange);
}

/** The reads under way, of all observed queries. */
const readsUnderWay = new Set<Promise<void>>();

/**
 * Resolves once every listener has the current content of the database. Wait for this before you remove live state that
 * stored rows replace: otherwise the screen has neither for a moment, and jumps.
 */
export async function observedQueriesSettled(): Promise<void> {
  // A listener may start to observe more queries.
  while (readsUnderWay.size > 0) await Promise.all(readsUnderWay);
}

export interface ObservableQuery<Row> {
  execute(): Promise<Row[]>;
  toSQL(): { sql: string };
}

interface ObserveOptions<Row> {
  /** Columns whose changes are reported, too. Without them, only rows that are added, removed or moved are reported. */
  columns?: readonly (keyof Row)[];
  /** Called when a read fails. The query is read again after the next change of its tables. */
  onError?: (error: unknown) => void;
}

/**
 * Gives the listener the query's whole result at once, and again whenever rows are added, removed or moved, or one of
 * the named columns changes. A row that stayed the same in every column keeps its object, so that what was built from
 * it can be kept, too. Returns the function that ends the observation.
 *
 * The listener may be asynchronous. `observedQueriesSettled` waits for it, so the listener itself must not wait for
 * `observedQueriesSettled`.
 */
export function observeQuery<Row extends object>(
  query: ObservableQuery<Row>,
  listener: (rows: Row[]) => unknown,
  {
    columns = [],
    onError = (error) => console.error("[database] observed query failed", error),
  }: ObserveOptions<Row> = {},
): () => void {
  // Every quoted name in the query's text, so tables of joins and inner queries count as well.
  const names = new Set(query.toSQL().sql.match(/(?<=")\w+(?=")/g));
  const compared = ["id" as keyof Row, ...columns];
  let current: Row[] | undefined;
  let stopped = false;
  let reading = false;
  let outdated = false;
  /** After a failed read, the listener gets the next good result even if nothing has changed. */
  let failed = false;

  const read = async () => {
    const rows = keepUnchangedRows(current, await query.execute());
    if (stopped) return;
    const changed =
      failed ||
      current?.length !== rows.length ||
      current.some((row, index) => !isSameRow(row, rows[index]!, compared));
    current = rows;
    failed = false;
    if (changed) await listener(rows);
  };
  const readAll = async () => {
    reading = true;
    while (outdated && !stopped) {
      outdated = false;
      await read().catch((error: unknown) => {
        failed = true;
        if (!stopped) onError(error);
      });
    }
    reading = false;
  };
  const refresh = () => {
    outdated = true;
    if (reading) return;
    const reads = readAll().finally(() => readsUnderWay.delete(reads));
    readsUnderWay.add(reads);
  };

  const onChange: ChangeListener = (tables) => {
    if ([...tables].some((table) => names.has(table))) refresh();
  };
  changeListeners.add(onChange);
  refresh();
  return () => {
    stopped = true;
    changeListeners.delete(onChange);
  };
}

/** Whether two rows are equal: in the named columns or, without any, in all of them. */
export function isSameRow<Row extends object>(
  a: Row,
  b: Row,
  columns: readonly (keyof Row)[] = Object.keys(b) as (keyof Row)[],
): boolean {
  return a === b || columns.every((name) => a[name] === b[name]);
}

function keepUnchangedRows<Row extends object>(before: Row[] | undefined, after: Row[]): Row[] {
  const known = new Map(before?.map((row) => [idOf(row), row]));
  return after.map((row) => {
    const previous = known.get(idOf(row));
    return previous && isSameRow(previous, row) ? previous : row;
  });
}

function idOf(row: object): unknown {
  return (row as { id?: unknown }).id;
}
