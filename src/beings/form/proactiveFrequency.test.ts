import { translatorFor } from "@/core/i18n";
import { proactiveFrequencies, readProactiveFrequency, writeProactiveFrequency } from "./proactiveFrequency";

test.each([
  ["PROACTIVE MESSAGE FREQUENCY: FREQUENT", "frequent"],
  ["Be kind.\n  主动消息频率：偶尔 \r\nBe brief.", "occasional"],
  ["proactive message frequency:occasional\nproactive message frequency:frequent", "frequent"],
  ["proactive message frequency - frequent", "balanced"],
  ["proactive message frequency : frequent", "balanced"],
  ["proactive message frequency: frequent please", "balanced"],
])("%j reads as %s", (instruction, frequency) => {
  expect(readProactiveFrequency(instruction)).toBe(frequency);
});

test.each([
  ["", "LINE"],
  ["abc", "abc\nLINE"],
  ["abc\n", "abc\nLINE"],
  ["a\n主动消息频率：适中\nb\n主动消息频率：频繁\nc", "a\nLINE\nb\nc"],
])("writes its line into %j", (instruction, written) => {
  expect(writeProactiveFrequency(instruction, "LINE")).toBe(written);
});

test.each(["zh-CN", "en"] as const)("what the app writes in %s reads back the same", (language) => {
  const t = translatorFor(language);
  for (const frequency of proactiveFrequencies) {
    const line = t("being.proactiveFrequencyInstruction", { frequency: t(`being.proactiveFrequency.${frequency}`) });
    expect(readProactiveFrequency(line)).toBe(frequency);
  }
});
