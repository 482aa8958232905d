import { prepareMarkdownText } from "./prepareText";

describe("a whole message", () => {
  it.each([
    ["crying", "(T_T)", "(T\\_T)"],
    ["a face between asterisks", "(*^△^*)", "(\\*^△^\\*)"],
    ["a face without parentheses", "好*^_^* 好*^▽^*", "好\\*^\\_^\\* 好\\*^▽^\\*"],
    ["a shrug with a backslash of its own", "¯\\_(ツ)_/¯", "¯\\_(ツ)\\_/¯"],
    ["a symbol, up to the last parenthesis of the line", "(☺) a_b (c)", "(☺) a\\_b (c)"],
    ["no closing parenthesis in reach", `(a_b ${"x".repeat(48)})`, `(a_b ${"x".repeat(48)})`],
    ["no group across lines", "(a_b\n)", "(a_b\n)"],
    ["code", "`(T_T)` and ``(*`*)``", "`(T_T)` and ``(*`*)``"],
    ["a call in code", "`print(my_name)` (T_T)", "`print(my_name)` (T\\_T)"],
    ["a fence", "```js\n(a_b)\n\n(a_b)\n```\n(T_T)", "```js\n(a_b)\n\n(a_b)\n```\n(T\\_T)"],
    ["a fence of tildes", "~~~\n\n(a_b)\n~~~\n(T_T)", "~~~\n\n(a_b)\n~~~\n(T\\_T)"],
    ["a fence in a list, not closed yet", "- x\n  ~~~\n  (a_b)", "- x\n  ~~~\n  (a_b)"],
    ["an address", "(see https://x.org/a_b_c)", "(see https://x.org/a_b_c)"],
    ["emphasised words", "(this is **really important**)", "(this is **really important**)"],
    ["a face around emphasised words", "(*^^*) *so good* (*^^*)", "(\\*^^\\*) *so good* (\\*^^\\*)"],
  ])("%s", (_, text, expected) => {
    expect(prepareMarkdownText(text, false).text).toBe(expected);
  });
});

it.each([
  ["a word that has only begun", "an *impor", "an \\*impor"],
  ["one more after a closed pair", "*done* and *", "*done* and \\*"],
  ["both markers", "*a and _b", "\\*a and \\_b"],
  ["bold that has begun", "**bold", "**bold"],
  ["code, closed or not", "`a*` `b*", "`a*` `b*"],
  ["an open fence with a span in it", "```\nfoo `x` *bar", "```\nfoo `x` *bar"],
  ["a sum and a list", "5*3\n* a\n* b", "5*3\n* a\n* b"],
  ["a line that may become a list", "* a\n*", "* a\n"],
  ["a marker after a backslash", "2 \\* 3", "2 \\* 3"],
])("an arriving text: %s", (_, text, expected) => {
  expect(prepareMarkdownText(text, true).text).toBe(expected);
  if (!text.endsWith("\n*")) expect(prepareMarkdownText(text, false).text).toBe(text);
});

it("looks only at what is new since the last blank line, with the same result", () => {
  const reply = "(T_T)\n\n~~~\n(a_b)\n\n(a_b)\n~~~\n(a_b) *b\n\nthe (T_T) *end";
  let prepared = prepareMarkdownText("", true);
  for (let length = 1; length <= reply.length; length += 1) {
    prepared = prepareMarkdownText(reply.slice(0, length), true, prepared);
    expect(prepared.text).toBe(prepareMarkdownText(reply.slice(0, length), true).text);
  }
  expect(reply.slice(prepared.settled)).toBe("the (T_T) *end");
  expect(prepareMarkdownText("(T_T)", true, prepared).text).toBe("(T\\_T)");
});
