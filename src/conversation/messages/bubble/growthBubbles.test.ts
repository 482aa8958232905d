import { packagedGrowthAssets } from "@/ui/growth/catalog";
import { growthBubble, growthBubbleOptions } from "./growthBubbles";

const light = { surface: "#FAF7F5" };
const style = (id: string, role = "user", colors = light) => growthBubble(id, colors, (color) => `${color}80`, role);

test("the catalog is whole: 58 assets, and every theme has its two parts", () => {
  const ids = new Set(packagedGrowthAssets.map(({ id }) => id));
  expect([packagedGrowthAssets.length, ids.size, growthBubbleOptions.length]).toEqual([58, 58, 16]);
  expect(packagedGrowthAssets.flatMap(({ components = [] }) => components).filter((id) => ids.has(id))).toHaveLength(
    12,
  );
});

test("a bubble takes its colours from the surface and its shape from its name", () => {
  expect(style("bubble-cloud")).toMatchObject({ borderRadius: 28, borderBottomRightRadius: 14, paddingBottom: 32 });
  expect(style("bubble-cloud", "assistant")).toMatchObject({ borderRadius: 28, borderBottomLeftRadius: 14 });
  expect(style("bubble-fold")).toMatchObject({ borderRadius: 8, borderStyle: "dashed" });
  expect(style("bubble-moon")).toMatchObject({ borderRadius: 22, borderWidth: 1.5 });
  expect(style("theme-rain:bubble")).toMatchObject({ borderRadius: 18, borderBottomRightRadius: 5 });
  const fills = ["#FAF7F5", "#808080", "#7F8080", "#151516"].map(
    (surface) => style("bubble-note", "user", { surface })?.backgroundColor,
  );
  expect(fills).toEqual(["#F5E7E080", "#F5E7E080", "#35292780", "#35292780"]);
  expect([style("bg-rose"), style("")]).toEqual([undefined, undefined]);
});
