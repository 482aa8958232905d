import type { PhrasingContent, Text } from "mdast";
import { opensMarkup } from "./htmlTags";

/** More than that are no emphasis but a loop. */
const MOST = 3;

const OPENING = /(?:(?<![a-z0-9*])\*{1,3}|(?<![\p{L}\p{N}_])_{1,2}|(?<!~)~~)(?=[\p{L}\p{N}"'“‘「『《【（([]|$)/giu;
const OPEN_CODE = /(?<![`\\\w])`([^`]+)$/;
/** A link's words, and as much of its address as is no link by itself. */
const OPEN_LINK = /(!?)\[([^[\]]+)\]\((?:h\w{0,4}:?\/{0,2})?$/i;
/** What these mean, the next letter tells. */
const UNDECIDED = /(?:[*_`\\]+|~~|<\/?(?:[a-z][a-z0-9]*(?:\/| [a-z]*(?:=[^<>]*)?)?)?)$/i;

const text = (value: string): Text => ({ type: "text", value });

/**
 * The end of an arriving text as it will look when its marks have found their partners: otherwise each word in bold
 * would first show its asterisks, and jump when they go.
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

/** Shows a link's words alone while its address arrives. */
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

/** Emphasises what follows the last mark without a partner. */
function shapeLast(nodes: PhrasingContent[]): PhrasingContent[] {
  for (let index = nodes.length - 1; index >= 0; index--) {
    const node = nodes[index];
    const opening = node?.type === "text" && Array.from(node.value.matchAll(OPENING)).at(-1);
    if (!opening) continue;
    const [marks] = opening;
    const words = node.value
      .slice(opening.index + marks.length)
      // Some of the marks that end it may be there already.
      .replace(/[*~_]+$/, (end) => (end.length < marks.length ? "" : end));
    if (words.includes(marks[0]!)) continue;
    let children: PhrasingContent[] = [text(words), ...nodes.slice(index + 1)];
    if (marks.length === 3) children = [{ type: "strong", children }];
    const type = marks.startsWith("~") ? "delete" : marks.length === 2 ? "strong" : "emphasis";
    return [...nodes.slice(0, index), text(node.value.slice(0, opening.index)), { type, children }];
  }
  return nodes;
}
