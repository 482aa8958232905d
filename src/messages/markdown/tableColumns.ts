import type { Nodes, Table } from "mdast";

const textOf = (node: Nodes): string =>
  "children" in node ? node.children.map(textOf).join("") : "value" in node ? node.value : "";

/** How wide each column of a table wants to be, in multiples of the font size. */
export function tableColumns({ children: rows }: Table): number[] {
  // Chinese and Japanese characters and most symbols are as wide as they are high, others about half of that.
  const widthOf = (text: string) => text.length - text.replace(/[\u2E80-\uFFEF]/g, "").length / 2 + 1;
  const columns = rows[0]?.children ?? [];
  return columns.map((_, column) => {
    const widths = rows.map((row) => widthOf(row.children[column] ? textOf(row.children[column]) : ""));
    return Math.min(16, Math.max(3, ...widths));
  });
}
