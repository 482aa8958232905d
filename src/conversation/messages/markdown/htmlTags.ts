import type { Html, Nodes, Parents } from "mdast";

/** HTML elements that a being may use as markup. Any other word in angle brackets is shown as text. */
const ELEMENTS = new Set(
  (
    "a abbr address article aside b big blockquote body button caption center cite code col colgroup dd del details " +
    "dfn div dl dt em figcaption figure font footer form h1 h2 h3 h4 h5 h6 head header html i iframe ins kbd label li " +
    "main mark nav ol option p pre q rp rt ruby s samp script section select small span strike strong style sub " +
    "summary sup table tbody td textarea tfoot th thead time title tr tt u ul var video"
  ).split(" "),
);

const TAG = /^<(\/?)([a-z][a-z0-9]*)(?=[\s/>])/;

/** Whether a word in angle brackets begins to shape a text. */
export const opensMarkup = (word: string) => {
  const [tag, slash, name = ""] = TAG.exec(word) ?? [];
  return tag !== undefined && !slash && ELEMENTS.has(name);
};

/** Deeper tags are shown as text anyway. */
const DEEPEST = 20;

/**
 * Removes HTML tags that are used as markup: pairs of tags with content. In "What does the <b> tag do?" and "Put it
 * between <b> and </b>", the tags are part of the sentence and stay. While the text arrives, a tag on its own line is
 * removed even without its partner, which may still follow.
 */
export function removeMarkup(root: Parents, arriving: boolean): void {
  const markup = new Set<Nodes>();
  /** Opening tags at the beginning of a line in an earlier paragraph. */
  const waiting: OpenTag[] = [];

  function find({ children: nodes }: Parents, depth: number): void {
    const open: (OpenTag & { index: number })[] = [];
    for (const [index, node] of nodes.entries()) {
      if ("children" in node && depth < DEEPEST) find(node, depth + 1);
      const [, slash, name = ""] = (node.type === "html" && TAG.exec(node.value)) || [];
      if (!ELEMENTS.has(name)) continue;
      if (!slash) {
        open.push({ name, tag: node, index });
        continue;
      }
      const isPartner = (other: OpenTag) => other.name === name;
      const inside = open.findLastIndex(isPartner);
      const before = waiting.findLastIndex(isPartner);
      if (inside >= 0) {
        const { tag, index: first } = open[inside]!;
        if (!speaksOfTags(nodes, first, index)) markup.add(node).add(tag);
        open.length = inside;
      } else if (before >= 0 && isLineEnd(nodes, index)) {
        markup.add(node).add(waiting[before]!.tag);
        waiting.length = before;
      } else if (arriving && hasOwnLine(nodes, index)) {
        markup.add(node);
      }
    }
    for (const { index, ...opened } of open) {
      if (isLineStart(nodes, index)) waiting.push(opened);
      if (arriving && hasOwnLine(nodes, index)) markup.add(opened.tag);
    }
  }

  function remove(parent: Parents, depth: number): void {
    const left: Nodes[] = [];
    let removed = false;
    for (const node of parent.children) {
      if (markup.has(node)) {
        removed = true;
        continue;
      }
      // If a line contained only the tag, the whole line is removed.
      if (removed && node.type === "text" && isLineStart(left)) node.value = node.value.replace(/^\n/, "");
      if ("children" in node && depth < DEEPEST) remove(node, depth + 1);
      left.push(node);
    }
    const last = left.at(-1);
    if (removed && last?.type === "text") last.value = last.value.replace(/\n$/, "");
    parent.children = left as typeof parent.children;
  }

  find(root, 0);
  if (markup.size > 0) remove(root, 0);
}

type OpenTag = { name: string; tag: Nodes };

const wordsAt = (nodes: Nodes[], index: number) => {
  const node = nodes[index];
  return node?.type === "text" ? node.value : "";
};

const speaksOfTags = (nodes: Nodes[], first: number, last: number) =>
  (last === first + 1 && wordsAt(nodes, first - 1) !== "") ||
  (last === first + 2 && /^\s*(?:and|or|和|与|或|[.…]+)\s*$/i.test(wordsAt(nodes, first + 1))) ||
  isBetweenSpaces(nodes, first);

const isBetweenSpaces = (nodes: Nodes[], index: number) =>
  /[^\n\S]$/.test(wordsAt(nodes, index - 1)) && /^[^\n\S]/.test(wordsAt(nodes, index + 1));

/** Whether only other tags come before a node in its line. */
function isLineStart(nodes: Nodes[], index = nodes.length): boolean {
  const before = nodes.slice(0, index).findLast(({ type }) => type !== "html");
  return !before || (before.type === "text" && before.value.endsWith("\n"));
}

function isLineEnd(nodes: Nodes[], index: number): boolean {
  const after = nodes.slice(index + 1).find(({ type }) => type !== "html");
  return !after || (after.type === "text" && after.value.startsWith("\n"));
}

const hasOwnLine = (nodes: Nodes[], index: number) => isLineStart(nodes, index) && isLineEnd(nodes, index);

/**
 * Whether a tag is a line break. In "What does <br> do?" it isn't, because of the spaces around it; in a table, spaces
 * are normal.
 */
export const isLineBreak = (nodes: Nodes[], index: number, inTable: boolean) =>
  /^<br\s*\/?>$/i.test((nodes[index] as Html).value) && (inTable || !isBetweenSpaces(nodes, index));
/** Pictures in a message are never loaded. */
export const isPicture = ({ value }: Html) => /^<img\s/i.test(value);
