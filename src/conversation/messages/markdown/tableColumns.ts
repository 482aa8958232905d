import type { Nodes, Table } from "mdast";

const textOf = (node: Nodes): string => {
  if ("children" in node) return node.children.map(textOf).join("");
  return "value" in node ? node.value : " ";
};

/** Chinese and Japanese characters and most symbols are as wide as they are high, and lines break between them. */
const WIDE = /[\u2E80-\uFFEF]/g;
const PADDING = 1;
const WIDEST = 16;
/** A column whose lines break doesn't get narrower than this: one word to a line is hard to read. */
const READABLE = 8;

/**
 * The width that shows a text on one line, and the smallest width at which no word is broken. Estimated, so that it
 * works for any font.
 */
function widthsOf(text: string) {
  const narrow = text.replace(WIDE, " ");
  const longestWord = Math.max(...narrow.split(/\s+/).map((word) => word.length));
  const least = Math.max(2, longestWord * 0.75) + PADDING;
  const whole = text.length - text.replace(WIDE, "").length * 0.45 + PADDING;
  const wanted = Math.min(WIDEST, Math.max(least, whole));
  return { least: Math.min(wanted, Math.max(least, READABLE)), wanted };
}

/**
 * The width of each column, in multiples of the font size. Columns shrink as far as possible, so that the table fits
 * into `room`. If it still doesn't fit, it has to scroll.
 */
export function tableColumns({ children: rows }: Table, room: number): number[] {
  // A row may have more cells than the head.
  const count = Math.max(...rows.map(({ children }) => children.length));
  const columns = Array.from({ length: count }, (_, column) => {
    const widths = rows.map(({ children }) => widthsOf(children[column] ? textOf(children[column]) : ""));
    return {
      least: Math.max(...widths.map(({ least }) => least)),
      wanted: Math.max(...widths.map(({ wanted }) => wanted)),
    };
  });
  const sum = (widths: number[]) => widths.reduce((total, width) => total + width, 0);
  const spare = columns.map(({ least, wanted }) => wanted - least);
  const excess = sum(columns.map(({ wanted }) => wanted)) - room;
  const share = excess > 0 ? Math.min(1, excess / sum(spare)) : 0;
  return columns.map(({ wanted }, column) => wanted - (spare[column] ?? 0) * share);
}
