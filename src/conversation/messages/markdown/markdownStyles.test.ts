import { themeColors } from "@/slots/theme/colors";
import { chatFontSizeLevels } from "./fontSize";
import { markdownStyles, paragraphSpacing } from "./markdownStyles";

const colors = themeColors.light;

it("sizes the texts of each context by the level", () => {
  const bodies = (context: object) =>
    chatFontSizeLevels.map((level) => {
      const { fontSize, lineHeight } = markdownStyles({ colors, level, ...context }).body;
      return `${fontSize}/${lineHeight}`;
    });
  expect(bodies({})).toEqual(["13/20", "14/21", "15/23", "17/26", "19/29"]);
  expect(bodies({ thinking: true, compact: true })).toEqual(["11/17", "12/19", "13/20", "15/23", "17/25"]);
  expect(bodies({ compact: true })).toEqual(Array(5).fill("14/21"));
  const overrides = { body: { fontSize: 20 } };
  expect(markdownStyles({ colors, level: "extraLarge", overrides }).body).toMatchObject({
    fontSize: 25,
    lineHeight: 29,
  });
});

it("tells the room between paragraphs from any way of giving margins", () => {
  expect(paragraphSpacing(markdownStyles({ colors, level: "standard" }).paragraph)).toBe(10);
  expect(paragraphSpacing({ margin: 4, marginTop: 1 })).toBe(5);
  expect(paragraphSpacing({ marginVertical: "10%", marginBottom: -3 })).toBe(0);
});
