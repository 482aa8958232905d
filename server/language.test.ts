import { titleFrom } from "./language";

test.each([
  ["Let me tell you about my day", "Let me tell you about my day"],
  ["Honestly, I can't decide whether to move in with him", "Honestly, I can't decide whether to…"],
  ["Only **one** `word`", "Only one word"],
  [" 帮我理一理\n心里的一件事 ", "帮我理一理 心里的一件事"],
  ["今天下班路上我看见一只猫坐在自行车筐里晒太阳", "今天下班路上我看见一只猫坐在自行车筐…"],
])("%s is called %s", (words, title) => {
  expect(titleFrom(words)).toBe(title);
});
