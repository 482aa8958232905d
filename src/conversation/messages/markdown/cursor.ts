import type { Node as SyntaxNode, Nodes, PhrasingContent, RootContent } from "mdast";
import { shapeOpenMarks } from "./openMarks";

declare module "mdast" {
  interface PhrasingContentMap {
    cursor: Cursor;
  }
  interface RootContentMap {
    cursor: Cursor;
  }
}

/** Stands where the next word of an arriving text will appear. */
interface Cursor extends SyntaxNode {
  type: "cursor";
}

export const CURSOR = "▍";
const cursor: Cursor = { type: "cursor" };

/** Adds a cursor after the last word. Only the nodes that lead to it are new objects. */
export function withCursor(blocks: RootContent[]): RootContent[] {
  const last = blocks.at(-1);
  const marked = last && markEnd(last);
  return marked ? [...blocks.slice(0, -1), marked] : [...blocks, { type: "paragraph", children: [cursor] }];
}

/** Returns undefined if the node can't contain text. */
function markEnd<Node extends Nodes>(node: Node): Node | undefined {
  if (node.type === "code") return { ...node, value: node.value + CURSOR };
  if (!("children" in node)) return undefined;
  const { type, children } = node;
  if (type === "paragraph" || type === "heading" || type === "tableCell") {
    return { ...node, children: [...shapeOpenMarks(children as PhrasingContent[]), cursor] };
  }
  const last = children.at(-1);
  const marked = last && markEnd(last);
  if (marked) return { ...node, children: [...children.slice(0, -1), marked] };
  const holdsBlocks = type === "blockquote" || type === "listItem";
  return holdsBlocks ? { ...node, children: [...children, { type: "paragraph", children: [cursor] }] } : undefined;
}
