import type { Html, Nodes } from "mdast";

/** What a being may write to shape its text; every other word in angle brackets is a word. */
const ELEMENTS = new Set(
  (
    "a abbr address article aside b big blockquote body button caption center cite code col colgroup dd del details " +
    "dfn div dl dt em figcaption figure font footer form h1 h2 h3 h4 h5 h6 head header html i iframe ins kbd label li " +
    "main mark nav ol option p pre q rp rt ruby s samp script section select small span strike strong style sub " +
    "summary sup table tbody td textarea tfoot th thead time title tr tt u ul var video"
  ).split(" "),
);

const TAG = /^<(\/?)([a-z][a-z0-9]*)(?=[\s/>])/;

/**
 * The tags among `nodes` that are markup: each has its partner, and something to shape. "What does the <b> tag do?" and
 * "Put it between <b> and </b>" speak of tags.
 */
export function pairedTags(nodes: Nodes[]): Set<Nodes> {
  const paired = new Set<Nodes>();
  const open: { name: string; tag: Html; index: number }[] = [];
  const wordsAt = (index: number) => {
    const node = nodes[index];
    return node?.type === "text" ? node.value : "";
  };
  const speaksOf = (first: number, last: number) =>
    (last === first + 1 && wordsAt(first - 1) !== "") ||
    (last === first + 2 && /^\s*(?:and|or|和|与|或|[.…]+)\s*$/i.test(wordsAt(first + 1))) ||
    (/[^\n\S]$/.test(wordsAt(first - 1)) && /^[^\n\S]/.test(wordsAt(first + 1)));
  for (const [index, node] of nodes.entries()) {
    const [, slash, name = ""] = (node.type === "html" && TAG.exec(node.value)) || [];
    if (node.type !== "html" || !ELEMENTS.has(name)) continue;
    if (!slash) {
      open.push({ name, tag: node, index });
      continue;
    }
    const partner = open.findLastIndex((other) => other.name === name);
    if (partner < 0) continue;
    const { tag, index: first } = open[partner]!;
    if (!speaksOf(first, index)) paired.add(node).add(tag);
    open.length = partner;
  }
  return paired;
}

export const isLineBreak = ({ value }: Html) => /^<br\s*\/?>$/i.test(value);
/** Pictures in a message are never loaded. */
export const isPicture = ({ value }: Html) => /^<img\s/i.test(value);
