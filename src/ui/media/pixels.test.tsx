import { PixelRatio } from "react-native";
import { scriptedImages } from "@/platform/images.node";
import { drawablePicture, resizeMethodFor } from "./pixels";

const portrait = { width: 1080, height: 2340 };
const long = { width: 1080, height: 12_000 };
const longer = { width: 1440, height: 22_000 };

beforeEach(() => jest.spyOn(PixelRatio, "get").mockReturnValue(3));

test.each([
  ["fills the window", portrait, { width: 390, height: 845 }, "none"],
  ["is a thumbnail", portrait, { width: 100, height: 217 }, "auto"],
  ["is long", long, { width: 220, height: 2444 }, "none"],
  ["is too large for Android", longer, { width: 220, height: 3361 }, "auto"],
])("a picture that %s", (_name, image, drawn, method) => {
  expect(resizeMethodFor(image, drawn)).toBe(method);
});

test("a long screenshot that is too large is drawn from a copy, until its page closes", async () => {
  scriptedImages.size = longer;
  const page = new AbortController();
  const kept = { uri: "file:///long.png", size: long };
  expect(await drawablePicture(kept, 220, page.signal)).toBe(kept);
  const { uri, size } = await drawablePicture({ uri: "file:///longer.png", size: longer }, 220, page.signal);
  expect(uri).not.toContain("longer");
  expect(size.width).toBe(660);
  expect(scriptedImages.steps[0]).toEqual({ resize: { width: 660 } });
});
