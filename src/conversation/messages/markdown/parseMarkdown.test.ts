import { parseMarkdown } from "./parseMarkdown";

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
  expect(next.blocks.slice(0, -2).every((block, index) => block === parsed.blocks[index])).toBe(true);

  const edited = parseMarkdown(reply.replace("Some", "Any"), parsed);
  expect(withoutPositions(edited.blocks)).toEqual(withoutPositions(parseMarkdown(edited.text).blocks));
});

it.each([
  ["**注意：**请先备份", ["strong", "text"]],
  ["请看**「重点」**吧，**重点(a)**", ["text", "strong", "text", "strong"]],
  ["使用**`npm`**命令和**C++**语言", ["text", "strong", "text", "strong", "text"]],
  ["开心*^_^*呀", ["text"]],
  ["2 ** 3 与 4** 5", ["text"]],
  ["**Note:**then", ["text"]],
])("finds emphasis where Chinese leaves no spaces: %s", (text, expected) => {
  const [paragraph] = parseMarkdown(text).blocks;
  expect(paragraph).toMatchObject({ children: expected.map((type) => ({ type })) });
});

it("keeps the numbers that were written, unless they leave the counting to it", () => {
  const markers = (text: string) => {
    const [list] = parseMarkdown(text).blocks;
    return list?.type === "list" && list.children.map(({ data }) => data?.marker);
  };
  expect(markers("3. Rome\n2. Paris\n1. Oslo")).toEqual(["3.", "2.", "1."]);
  expect(markers("1) wake\n1) eat\n1) sleep")).toEqual(["1)", "2)", "3)"]);
});
