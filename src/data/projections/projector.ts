import { isSameRow } from "@/data/database/observe";

/**
 * Turns the rows of a query into the records that screens draw. A row that stayed the same keeps its records, and a
 * result that stayed the same keeps its list, so that screens redraw only what changed.
 */
export function createProjector<Row extends { id: string }, Item>(
  project: (row: Row) => Item[],
  compare?: (a: Item, b: Item) => number,
) {
  let known = new Map<string, { row: Row; items: Item[] }>();
  let list: Item[] = [];
  return (rows: readonly Row[]): Item[] => {
    const projected = rows.map((row) => {
      const before = known.get(row.id);
      return before && isSameRow(before.row, row) ? before : { row, items: project(row) };
    });
    known = new Map(projected.map((entry) => [entry.row.id, entry]));
    const next = projected.flatMap(({ items }) => items);
    if (compare) next.sort(compare);
    if (next.length !== list.length || next.some((item, index) => item !== list[index])) list = next;
    return list;
  };
}
