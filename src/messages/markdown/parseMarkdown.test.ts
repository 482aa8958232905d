/*
 * Checks that parsing a growing text with the previous result passed in gives the same blocks as
 * parsing it afresh, and that blocks the new text doesn't touch are reused.
 */
import { parseMarkdown } from "./parseMarkdown";

/**
 * The JSON round trip drops each "position" key, so blocks are compared by content alone.
 */
const withoutPositions = (value: unknown) =>
  JSON.parse(JSON.stringify(value, (key, part) => (key === "position" ? undefined : part))) as unknown;

const reply = `# Title
Some *text* and
#tag goes on

1) one
   - [ ] nested
2) two

   more of two
A lazy line
***
| a | b |
| - | - |
| 1 | 2 |
\`\`\`ts
const x = 1;

const y = 2;
\`\`\`
> quoted
lazily

Setext
===
    code after a heading
https://ostrel.example ends~ it~`;

it("gives the same blocks whether a text comes at once or letter by letter", () => {
  let parsed = parseMarkdown("");
  for (let length = 1; length <= reply.length; length += 1) {
    parsed = parseMarkdown(reply.slice(0, length), parsed);
    expect(withoutPositions(parsed.blocks)).toEqual(withoutPositions(parseMarkdown(reply.slice(0, length)).blocks));
  }
  const next = parseMarkdown(`${reply}!`, parsed);
  // All but the last two blocks must be the very same objects, not equal copies.
  expect(next.blocks.slice(0, -2).every((block, index) => block === parsed.blocks[index])).toBe(true);

  const edited = parseMarkdown(reply.replace("Some", "Any"), parsed);
  expect(withoutPositions(edited.blocks)).toEqual(withoutPositions(parseMarkdown(edited.text).blocks));
});
