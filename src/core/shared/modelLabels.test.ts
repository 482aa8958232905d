import { translatorFor } from "../i18n";
import { formatInteger, formatModelPrice, modelDisplayName, modelFamily } from "./modelLabels";

test.each([
  ["claude-3-5-sonnet-20241022", "Claude 3.5 S 20241022"],
  ["claude-opus-4-1", "Claude O 4.1"],
  ["Claude Sonnet 4.5", "Claude S 4.5"],
  ["claude-3-opus-4-1", "Claude 3 O 4 1"],
  ["gemini-2.5-flash-lite", "Gemini 2.5 F L"],
  ["gpt-4o-2024-08-06", "GPT 4o (2024-08-06)"],
  ["claude", "Claude"],
  ["gpt4", "gpt4"],
  [" deepseek-chat ", " deepseek-chat "],
])("%s is shown as %s", (name, shown) => {
  expect(modelDisplayName(name, translatorFor("en"))).toBe(shown);
});

test("families, prices and numbers", () => {
  expect(modelFamily({ provider: "claude", displayName: "for gpt", id: "" }, "Other")).toBe("GPT");
  expect(modelFamily({ provider: "", displayName: "Lumen", id: "" }, "Other")).toBe("Other");
  const price = (amount: string, currency: string) => formatModelPrice(amount, currency, "none");
  expect([price(" 0.8 ", "usd"), price("1", "EUR"), price(" ", "CNY"), price("0.8", "Resonance")]).toEqual([
    "$0.8/M",
    "EUR1/M",
    "none",
    "Resonance0.8/M",
  ]);
  expect([1234567n, -1000n, 999n, 0n].map((value) => formatInteger(value, "en"))).toEqual([
    "1,234,567",
    "-1,000",
    "999",
    "0",
  ]);
  expect(formatInteger(9007199254740993n, "de")).toBe("9.007.199.254.740.993");
});
