import type { PhrasingContent } from "mdast";
import { opensMarkup } from "./htmlTags";
import { text } from "./tree";

/** More nested marks than this aren't emphasis, but the output of a model caught in a loop. */
const MOST = 3;

const OPENING = /(?:(?<![a-z0-9*])\*{1,3}|(?<![\p{L}\p{N}_])_{1,2}|(?<!~)~~)(?=[\p{L}\p{N}"'“‘「『《【（([]|$)/giu;
const OPEN_CODE = /(?<![`\\\w])`([^`]+)$/;
/** The text of a link and the beginning of its address, as long as that isn't an address yet. */
const OPEN_LINK = /(!?)\[([^[\]]+)\]\((?:h\w{0,4}:?\/{0,2})?$/i;
/** Characters at the end whose meaning depends on the next letter. */
const UNDECIDED = /(?:[*_`\\]+|~~|<\/?(?:[a-z][a-z0-9]*(?:\/| [a-z]*(?:=[^<>]*)?)?)?)$/i;

/**
 * Formats the end of an arriving text as if its open marks were already closed. Otherwise every bold word would first
 * show its asterisks, and the text would jump when they disappear.
 */
export function shapeOpenMarks(nodes: PhrasingContent[]): PhrasingContent[] {
  let shaped = shapeLink(nodes.filter((node, index) => !isOpenTag(node, nodes[index + 1])));
  const last = shaped.at(-1);
  if (last?.type === "text") shaped = [...shaped.slice(0, -1), ...shapeEnd(last.value)];
  for (let count = 0; count < MOST; count++) shaped = shapeLast(shaped);
  return shaped;
}

const isOpenTag = (node: PhrasingContent, next: PhrasingContent | undefined) =>
  node.type === "text" && opensMarkup(node.value) && (next?.type !== "text" || /^\S/.test(next.value));

/** While a link's address arrives, shows only the link's text. */
function shapeLink(nodes: PhrasingContent[]): PhrasingContent[] {
  const at = nodes.findLastIndex((node) => node.type === "text" && OPEN_LINK.test(node.value));
  const node = nodes[at];
  const link = node?.type === "text" && OPEN_LINK.exec(node.value);
  const [address, ...others] = nodes.slice(at + 1);
  const isOpen = others.every((other) => other.type === "text" && !/[\s)]/.test(other.value));
  if (!link || (address && address.type !== "link") || !isOpen) return nodes;
  const [, isPicture, words = ""] = link;
  const before = [...nodes.slice(0, at), text(link.input.slice(0, link.index))];
  return isPicture ? before : [...before, { type: "link", url: "", children: [text(words)] }];
}

function shapeEnd(words: string): PhrasingContent[] {
  const code = OPEN_CODE.exec(words);
  if (!code) return [text(words.replace(UNDECIDED, ""))];
  return [text(words.slice(0, code.index)), { type: "inlineCode", value: code[1]! }];
}

/** Emphasizes the text after the last opening mark that isn't closed yet. */
function shapeLast(nodes: PhrasingContent[]): PhrasingContent[] {
  for (let index = nodes.length - 1; index >= 0; index--) {
    const node = nodes[index];
    const opening = node?.type === "text" && Array.from(node.value.matchAll(OPENING)).at(-1);
    if (!opening) continue;
    const [marks] = opening;
    const words = node.value
      .slice(opening.index + marks.length)
      // Part of the closing mark may have arrived.
      .replace(/[*~_]+$/, (end) => (end.length < marks.length ? "" : end));
    if (words.includes(marks[0]!)) continue;
    let children: PhrasingContent[] = [text(words), ...nodes.slice(index + 1)];
    if (marks.length === 3) children = [{ type: "strong", children }];
    const type = marks.startsWith("~") ? "delete" : marks.length === 2 ? "strong" : "emphasis";
    return [...nodes.slice(0, index), text(node.value.slice(0, opening.index)), { type, children }];
  }
  return nodes;
}
