import type { Table } from "mdast";
import { parseMarkdown } from "./parseMarkdown";
import { tableColumns } from "./tableColumns";

const columns = (markdown: string, room: number) =>
  tableColumns(parseMarkdown(markdown).blocks[0] as Table, room).map((width) => Math.round(width));

const prices = "| Place | Why |\n|-|-|\n| Ferry | The best view of it |\n| 茶馆 | 安静 |";

it("gives columns the room of their texts, and narrows those whose lines can break", () => {
  expect(columns(prices, 30)).toEqual([5, 11]);
  expect(columns(prices, 14)).toEqual([5, 9]);
  expect(columns(prices, 5)).toEqual([5, 8]);
});
