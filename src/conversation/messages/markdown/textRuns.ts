import type { List, Paragraph, PhrasingContent, RootContent } from "mdast";

/** Consecutive paragraphs and lists, which the user can select as one text. */
export type TextRun = { type: "run"; blocks: (Paragraph | List)[] };

/** A part of a run's text. */
type RunPiece =
  | { type: "text"; value: string }
  /** The empty line between two blocks. */
  | { type: "space" }
  | { type: "inline"; children: PhrasingContent[] };

const isContinuousTextBlock = (block: RootContent): block is Paragraph | List =>
  block.type === "paragraph" ||
  (block.type === "list" && block.children.every((item) => item.children.every(isContinuousTextBlock)));

/** Combines consecutive blocks that can be one selectable text. A single paragraph stays unchanged. */
export function gatherTextRuns(blocks: RootContent[]): (RootContent | TextRun)[] {
  const gathered: (RootContent | TextRun)[] = [];
  let run: TextRun | undefined;
  for (const block of blocks) {
    if (!isContinuousTextBlock(block)) {
      run = undefined;
      gathered.push(block);
    } else if (run) {
      run.blocks.push(block);
    } else {
      run = { type: "run", blocks: [block] };
      gathered.push(run);
    }
  }
  return gathered.map((part) => {
    const [first, ...others] = part.type === "run" ? part.blocks : [];
    return first?.type === "paragraph" && others.length === 0 ? first : part;
  });
}

export const runPieces = ({ blocks }: TextRun): RunPiece[] =>
  blocks.flatMap((block, index) => [
    ...(index > 0 ? [text("\n"), { type: "space" } as const] : []),
    ...(block.type === "list" ? listPieces(block, 0) : [inline(block)]),
  ]);

const text = (value: string): RunPiece => ({ type: "text", value });
const inline = ({ children }: Paragraph): RunPiece => ({ type: "inline", children });

/** A list as lines of text, two spaces deeper for each list around it. */
const listPieces = (list: List, depth: number): RunPiece[] =>
  list.children.flatMap((item, index) => [
    text(`${index > 0 ? "\n" : ""}${"  ".repeat(depth)}${item.data?.marker ?? "•"} `),
    ...(item.children as (Paragraph | List)[]).flatMap((block, position) => [
      ...(position > 0 ? [text("\n")] : []),
      ...(block.type === "list" ? listPieces(block, depth + 1) : [inline(block)]),
    ]),
  ]);
