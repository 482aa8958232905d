import type { List, Nodes, Parents, Root, RootContent, Table, Text } from "mdast";
import { fromMarkdown } from "mdast-util-from-markdown";
import { gfmFromMarkdown } from "mdast-util-gfm";
import { gfm } from "micromark-extension-gfm";
import { addressLinks, addressSyntax } from "./addresses";
import { emphasis } from "./emphasis";
import { isLineBreak, isPicture, removeMarkup } from "./htmlTags";
import { loopLimits } from "./loopLimits";

// A single tilde is a way of speaking ("see you~"), not a strikethrough.
const { text: gfmText = {}, ...gfmBlocks } = gfm({ singleTilde: false });
// What it does at letters finds addresses, but none between Chinese words.
const gfmMarks = Object.fromEntries(["[", "]", "~"].map((mark) => [mark.charCodeAt(0), gfmText[mark.charCodeAt(0)]]));
const syntax = [
  { ...gfmBlocks, text: gfmMarks },
  emphasis,
  // Tags stand in texts only: a block of them would take the words between them along. And whoever writes "---" below a
  // text parts it from the next; it is no heading.
  { disable: { null: ["htmlFlow", "setextUnderline"] } },
];
const [, ...gfmTree] = gfmFromMarkdown();
const mdastExtensions = [...gfmTree, addressLinks];

export type ParsedMarkdown = {
  text: string;
  blocks: RootContent[];
  /** Where the line begins on which each block starts. */
  starts: number[];
};

type ParseOptions = {
  /** More of the text will follow. */
  arriving?: boolean;
  isAddress?: (url?: string) => boolean;
};

const nothing: ParsedMarkdown = { text: "", blocks: [], starts: [] };

/**
 * The blocks of a text. Given what was parsed before, it reads only what may have changed since: a long reply that
 * arrives word by word keeps its finished blocks, also by identity, so that they are not drawn again.
 */
export function parseMarkdown(text: string, before = nothing, options: ParseOptions = {}): ParsedMarkdown {
  let same = before.starts.length;
  while (same > 0 && !text.startsWith(before.text.slice(0, before.starts[same - 1]! + 1))) same -= 1;
  // New text can still take the last two blocks apart: "#" begins a heading, "#tag" goes on with the line above.
  const kept = Math.max(0, same - 2);
  const from = kept > 0 ? (before.starts[kept] ?? 0) : 0;
  const rest = text.slice(from);
  const fresh = parseBlocks(rest, options);
  const lineStart = (block: RootContent) => from + rest.lastIndexOf("\n", (block.position?.start.offset ?? 0) - 1) + 1;
  return {
    text,
    blocks: [...before.blocks.slice(0, kept), ...fresh],
    starts: [...before.starts.slice(0, kept), ...fresh.map(lineStart)],
  };
}

function parseBlocks(text: string, { arriving = false, isAddress = leadsOutside }: ParseOptions): RootContent[] {
  try {
    const root = fromMarkdown(text, {
      extensions: [...syntax, addressSyntax(text), loopLimits(text)],
      mdastExtensions,
    });
    removeMarkup(root, arriving);
    return finish(root, text, isAddress);
  } catch {
    // Whatever it is that the parser can't take, its author's words are still there to read.
    return [asTyped(text)];
  }
}

const text = (value: string): Text => ({ type: "text", value });

/** A paragraph that shows its source. */
export const asTyped = (source: string): RootContent => ({ type: "paragraph", children: [text(source)] });

declare module "mdast" {
  interface ListItemData {
    /** What stands before the item: a bullet, its number as the author punctuated it, or a box. */
    marker?: string;
  }
}

/** Deeper ones would leave their words no room, and the phone's stack is small. */
const DEEPEST = 16;

const BLOCK_PARENTS = new Set(["root", "blockquote", "listItem", "footnoteDefinition"]);

/** Others lead nowhere from a message: "[smiles](softly)" and "<std::string>" are words. */
export const leadsOutside = (url = "") => /^(?:https?|mailto|tel):/i.test(url);

/**
 * Puts on the tree what drawing needs and the parser leaves in the text around, and turns back into words whatever
 * would not be drawn.
 */
function finish(root: Root, markdown: string, isAddress: typeof leadsOutside): RootContent[] {
  const addresses = new Map(
    root.children.flatMap((block) => (block.type === "definition" ? [[block.identifier, block.url]] : [])),
  );

  const sourceOf = ({ position }: Nodes) => markdown.slice(position?.start.offset, position?.end.offset);

  function finishAll(parent: Parents, depth: number): void {
    const children = parent.children as RootContent[];
    const typed = (node: RootContent): RootContent => {
      const words = text(sourceOf(node));
      const { position } = node;
      return BLOCK_PARENTS.has(parent.type) ? { type: "paragraph", children: [words], position } : words;
    };
    const finished = (node: RootContent, index: number): RootContent | RootContent[] | undefined => {
      if ("children" in node) {
        if (depth >= DEEPEST && node.type !== "listItem") return typed(node);
        // A quote takes as much room as a list and its item together.
        finishAll(node, depth + (node.type === "blockquote" ? 2 : 1));
      }
      switch (node.type) {
        case "html":
          if (isLineBreak(children, index, parent.type === "tableCell")) return { type: "break" };
          return isPicture(node) ? undefined : typed(node);
        case "image":
          return isAddress(node.url) ? undefined : typed(node);
        case "imageReference":
          return isAddress(addresses.get(node.identifier)) ? undefined : typed(node);
        case "link":
          // An address that is the text of a link leads where the link does.
          node.children = node.children.flatMap((child) => (child.type === "link" ? child.children : child));
          return isAddress(node.url) ? node : typed(node);
        case "linkReference": {
          const url = addresses.get(node.identifier);
          if (!isAddress(url)) return typed(node);
          // "As in [1]" shows where its source is only with the brackets.
          const children = node.referenceType === "shortcut" ? [text(sourceOf(node))] : node.children;
          return { type: "link", url: url!, children };
        }
        case "paragraph":
          return node.children.length > 0 ? node : undefined;
        case "strong":
          return PYTHON_NAME.test(sourceOf(node)) ? typed(node) : node;
        case "table":
          return endTable(node, sourceOf);
        case "definition":
          return typed(node);
        case "code": {
          // Only the name of a language may go: whoever writes "```select * from being" has begun with the code itself.
          const firstLine = [node.lang, node.meta].filter(Boolean).join(" ");
          if (!/^[\w.+#-]*$/.test(firstLine)) node.value = `${firstLine}\n${node.value}`;
          return node;
        }
        case "footnoteDefinition":
          if (node.children[0]?.type === "paragraph") node.children[0].children.unshift(text(`[${node.label}] `));
          return node;
        case "list":
          node.children.forEach((item, index) => {
            item.data = { marker: markerOf(node, index, markdown) };
          });
          return node;
        default:
          return node;
      }
    };
    parent.children = children.flatMap((node, index) => finished(node, index) ?? []) as typeof parent.children;
  }

  finishAll(root, 0);
  return root.children;
}

const PYTHON_NAME = /^__(?:all|call|class|dict|file|init|iter|len|main|name|new|repr|str|version)__$/;

/** Text that follows a table without a blank line goes on below it, not in a last row. */
function endTable(table: Table, sourceOf: (node: Nodes) => string): RootContent[] {
  const end = table.children.findLastIndex((row) => sourceOf(row).includes("|")) + 1;
  const lines = table.children.splice(end);
  if (lines.length === 0) return [table];
  const words = lines.flatMap(({ children: [cell] }, index) => [
    ...(index > 0 ? [text("\n")] : []),
    ...(cell?.children ?? []),
  ]);
  return [table, { type: "paragraph", children: words, position: lines[0]?.position }];
}

function markerOf({ ordered, start, children }: List, index: number, text: string): string {
  const item = children[index];
  if (typeof item?.checked === "boolean") return item.checked ? "☑" : "☐";
  if (!ordered) return "•";
  const typed = /(\d+)([.)])/y;
  typed.lastIndex = item?.position?.start.offset ?? 0;
  const [, number = start, punctuation = "."] = typed.exec(text) ?? [];
  // "1. 1. 1." leaves the counting to the reader's app; "3. 2. 1." doesn't.
  return `${Number(number) === start ? start + index : Number(number)}${punctuation}`;
}
