import type { List, Nodes, RootContent } from "mdast";
import { fromMarkdown } from "mdast-util-from-markdown";
import { gfmFromMarkdown } from "mdast-util-gfm";
import { gfm } from "micromark-extension-gfm";
import { chineseEmphasis } from "./chineseEmphasis";

// A single tilde is a way of speaking ("see you~"), not a strikethrough.
const options = { extensions: [gfm({ singleTilde: false }), chineseEmphasis], mdastExtensions: [gfmFromMarkdown()] };

export type ParsedMarkdown = {
  text: string;
  blocks: RootContent[];
  /** Where the line begins on which each block starts. */
  starts: number[];
};

const nothing: ParsedMarkdown = { text: "", blocks: [], starts: [] };

/**
 * The blocks of a text. Given what was parsed before, it reads only what may have changed since: a long reply that
 * arrives word by word keeps its finished blocks, also by identity, so that they are not drawn again.
 */
export function parseMarkdown(text: string, before = nothing): ParsedMarkdown {
  let same = 0;
  while (same < text.length && text.charCodeAt(same) === before.text.charCodeAt(same)) same += 1;
  // New text can still take the last two blocks apart: "#" begins a heading, "#tag" goes on with the line above.
  const kept = Math.max(0, before.starts.filter((start) => start < same).length - 2);
  const from = kept > 0 ? (before.starts[kept] ?? 0) : 0;
  const rest = text.slice(from);
  const fresh = fromMarkdown(rest, options).children;
  const addresses = new Map(
    fresh.flatMap((block) => (block.type === "definition" ? [[block.identifier, block.url]] : [])),
  );
  fresh.forEach((block) => complete(block, rest, addresses));
  const lineStart = (block: RootContent) => from + rest.lastIndexOf("\n", (block.position?.start.offset ?? 0) - 1) + 1;
  return {
    text,
    blocks: [...before.blocks.slice(0, kept), ...fresh],
    starts: [...before.starts.slice(0, kept), ...fresh.map(lineStart)],
  };
}

declare module "mdast" {
  interface ListItemData {
    /** What stands before the item: a bullet, its number as the author punctuated it, or a box. */
    marker?: string;
  }
}

/** Puts on the tree what drawing needs and the parser leaves in the text around. */
function complete(node: Nodes, text: string, addresses: Map<string, string>): void {
  if (node.type === "linkReference") {
    Object.assign(node, { type: "link", url: addresses.get(node.identifier) ?? "" });
  } else if (node.type === "list") {
    node.children.forEach((item, index) => {
      item.data = { marker: markerOf(node, index, text) };
    });
  }
  if ("children" in node) node.children.forEach((child) => complete(child, text, addresses));
}

function markerOf({ ordered, start, children }: List, index: number, text: string): string {
  const item = children[index];
  if (typeof item?.checked === "boolean") return item.checked ? "☑" : "☐";
  if (!ordered) return "•";
  const punctuation = /\d+([.)])/y;
  punctuation.lastIndex = item?.position?.start.offset ?? 0;
  return `${(start ?? 1) + index}${punctuation.exec(text)?.[1] ?? "."}`;
}
