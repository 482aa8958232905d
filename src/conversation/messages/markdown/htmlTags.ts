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

/** The tags among `nodes` that are markup: each has its partner. "What does the <b> tag do?" speaks of one. */
export function pairedTags(nodes: Nodes[]): Set<Nodes> {
  const paired = new Set<Nodes>();
  const open: { name: string; tag: Html }[] = [];
  for (const node of nodes) {
    const [, slash, name = ""] = (node.type === "html" && TAG.exec(node.value)) || [];
    if (node.type !== "html" || !ELEMENTS.has(name)) continue;
    if (!slash) {
      open.push({ name, tag: node });
      continue;
    }
    const partner = open.findLastIndex((other) => other.name === name);
    if (partner < 0) continue;
    paired.add(node).add(open[partner]!.tag);
    open.length = partner;
  }
  return paired;
}

export const isLineBreak = ({ value }: Html) => /^<br\s*\/?>$/i.test(value);
/** Pictures in a message are never loaded. */
export const isPicture = ({ value }: Html) => /^<img\s/i.test(value);
