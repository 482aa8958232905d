import { keyValue } from "@/platform/keyValue";
import { defaultBubblePreferences, loadBubblePreferences, normalizeBubblePreferences } from "./bubblePreferences";

it.each([
  [
    { blurIntensity: 150, transparency: 1 },
    { blurIntensity: 100, transparency: 0.9 },
  ],
  [
    { blurIntensity: -5, transparency: -0.2 },
    { blurIntensity: 0, transparency: 0 },
  ],
  [{ blurIntensity: "80", transparency: "0.5", blur: 1, text: "pink" }, {}],
  [
    { text: "custom", customTextColor: "#a1b2c3" },
    { text: "custom", customTextColor: "#A1B2C3" },
  ],
  [{ customTextColor: "#abc" }, {}],
  [null, {}],
])("reads %j with every value in its range", (stored, expected) => {
  expect(normalizeBubblePreferences(stored)).toEqual({ ...defaultBubblePreferences, ...expected });
});

it("takes damaged storage for none", async () => {
  await keyValue.set("ostrel_bubble_background_v1", "{blur");
  expect(await loadBubblePreferences()).toEqual(defaultBubblePreferences);
});
