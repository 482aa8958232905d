import { withoutMarkup } from "./storyMarks";

test.each([
  ["The door opens.<br><br/>\n<i>She waits.</i>", "The door opens.\n\n*She waits.*"],
  ['<I>One.<BR>Two.</I> "Three," <em>she <b>says</b></em>', '*One.*\n*Two.* "Three," *she says*'],
  ["<p>First.</p>\n<p><font color='red'>Second.</font></p>", "First.\nSecond."],
  ["<i>*She waits.*</i>", "*She waits.*"],
  ["<img src='https://a.b/c.png'>Hello", "Hello"],
  ["I <3 you <sigh> if a < b and c > d, <Mira>", "I <3 you <sigh> if a < b and c > d, <Mira>"],
  ["What does <b> do?", "What does <b> do?"],
  ["</i>Nothing opened it", "</i>Nothing opened it"],
])("%j reads %j", (text, read) => expect(withoutMarkup(text)).toBe(read));

test("a text that still arrives never shows half a tag", () => {
  const text = "Wait.<br><i>She smiles.</i> And <3";
  const read = Array.from(text, (_, end) => withoutMarkup(text.slice(0, end + 1), true));
  expect(read.filter((part) => /<[^3]|<$/.test(part))).toEqual([]);
  expect(read.at(-1)).toBe("Wait.\n*She smiles.* And <3");
});
