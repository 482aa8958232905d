import { parseMarkdown } from "./parseMarkdown";
import { gatherTextRuns, runPieces } from "./textRuns";

/** The selectable texts of a message. Blocks that aren't part of one are shown by their type. */
const texts = (markdown: string) =>
  gatherTextRuns(parseMarkdown(markdown).blocks).map((part) =>
    part.type !== "run"
      ? part.type
      : runPieces(part)
          .map((piece) => {
            if (piece.type === "space") return "~";
            if (piece.type === "text") return piece.value;
            return piece.children.map((node) => ("value" in node ? node.value : `<${node.type}>`)).join("");
          })
          .join(""),
  );

it.each([
  ["two paragraphs are one text", "one\n\ntwo **b**", ["one\n~two <strong>"]],
  ["a lone paragraph stays one", "one", ["paragraph"]],
  ["a heading parts two texts", "one\n\ntwo\n# h\nthree", ["one\n~two", "heading", "paragraph"]],
  ["a list keeps its numbers and nesting", "3) a\n   - b\n4) c", ["3) a\n  • b\n4) c"]],
  ["tasks have boxes", "- [x] a\n- [ ] b\n\n  more", ["☑ a\n☐ b\nmore"]],
  ["a list that holds code is no text", "one\n\n- a\n  ```\n  b\n  ```", ["paragraph", "list"]],
])("%s", (_, markdown, expected) => expect(texts(markdown)).toEqual(expected));
