import type { Nodes } from "mdast";
import { readMarkdown } from "./readMarkdown";

/** The text of a message without Markdown. */
export const plainText = (text: string): string => readMarkdown(text, false).parsed.blocks.map(wordsOf).join("\n\n");

function wordsOf(node: Nodes): string {
  switch (node.type) {
    case "break":
      return "\n";
    case "image":
      return node.alt ?? "";
    case "listItem":
      return `${node.data?.marker ?? "•"} ${node.children.map(wordsOf).join("\n").replaceAll("\n", "\n  ")}`;
    case "list":
    case "table":
    case "blockquote":
      return node.children.map(wordsOf).join("\n");
    case "tableRow":
      return node.children.map(wordsOf).join("  ");
  }
  if ("children" in node) return node.children.map(wordsOf).join("");
  return "value" in node ? node.value : "";
}
