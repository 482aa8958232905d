import type { ModelCatalogEntry } from "@/data/projections/modelCatalog";
import { initialChoice, modelCards, switchedOption, variantFor } from "./modelChoice";

const entry = (id: string, displayName: string, values: Partial<ModelCatalogEntry> = {}) =>
  ({
    id,
    displayName,
    modelGroup: "cost_effective",
    reasoningAllowedOptions: [],
    reasoningDefaultOption: "",
    ...values,
  }) as unknown as ModelCatalogEntry;

const official = entry("a", "Lumen", { modelGroup: "official", reasoningAllowedOptions: ["off", "high"] });
const cheap = entry("c", "Lumen");
const swift = entry("b", "Swift", { reasoningAllowedOptions: ["low", "high"] });
const catalog = [official, swift, cheap];
const [lumen, swiftCard] = modelCards(catalog, () => "Other");

test("one card per name, which keeps to the source chosen so far where it can", () => {
  expect(lumen!.variants).toEqual([official, cheap]);
  expect(variantFor(lumen!, official)).toBe(official);
  expect(variantFor(lumen!, undefined)).toBe(cheap);
  expect(variantFor(swiftCard!, official)).toBe(swift);
});

test.each([
  ["a choice", { modelId: "b", reasoningOption: "high" }, false, { modelId: "b", reasoning: "high" }],
  ["switched off", { modelId: "a", reasoningOption: "" }, false, { modelId: "a", reasoning: "off" }],
  ["no off to switch to", { modelId: "b", reasoningOption: "" }, false, { modelId: "b" }],
  ["a model that is gone", { modelId: "x", reasoningOption: "high" }, false, { modelId: "a" }],
  ["an assistant that follows", { modelId: "", reasoningOption: "" }, true, { modelId: "" }],
  ["an assistant's gone model", { modelId: "x", reasoningOption: "low" }, true, { modelId: "x", reasoning: "low" }],
])("opens with %s", (_, stored, isAssistant, choice) => {
  expect(initialChoice(catalog, stored, isAssistant)).toEqual(choice);
});

test("two options with off make a switch", () => {
  expect(switchedOption(["off", "high"])).toBe("high");
  expect(switchedOption(["low", "high"])).toBeUndefined();
  expect(switchedOption(["off", "off"])).toBeUndefined();
});
