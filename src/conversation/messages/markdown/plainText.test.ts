import { plainText } from "./plainText";

test.each([
  ["emphasis", "**周六上午**：睡到*自然醒*，~~不~~看 `手机`", "周六上午：睡到自然醒，不看 手机"],
  ["lines and paragraphs", "one\ntwo\n\nthree", "one\ntwo\n\nthree"],
  ["lists", "Plan:\n\n1. rest\n2. write\n   - a letter", "Plan:\n\n1. rest\n2. write\n  • a letter"],
  ["headings, quotes and links", "## Sea\n\n> [here](https://a.example) it is", "Sea\n\nhere it is"],
  ["tables", "| a | b |\n| --- | --- |\n| 1 | 2 |", "a  b\n1  2"],
  ["faces and sums", "*^_^* 2*3*4", "*^_^* 2*3*4"],
])("%s keep their words only", (_, markdown, words) => expect(plainText(markdown)).toBe(words));
