import { createChatBackgroundDraft } from "@/beings/background/chatBackgroundDraft";
import { gripImage, moveImage } from "@/beings/background/placementTouch";
import { files } from "@/platform/files";
import { scriptedImages } from "@/platform/images.node";
import { centred, placeImage } from "@/ui/media/placement";

const screen = { width: 400, height: 800 };
const wide = { width: 800, height: 800 };

test.each([
  ["covers the box around its middle", wide, centred, { left: -200, top: 0, width: 800, height: 800 }],
  ["follows the focal point", wide, { focalX: 1, focalY: 0, zoom: 1 }, { left: -400, top: 0, width: 800, height: 800 }],
  [
    "grows from the focal point",
    wide,
    { focalX: 0, focalY: 1, zoom: 2 },
    { left: 0, top: -800, width: 1600, height: 1600 },
  ],
  [
    "keeps to what can be shown",
    wide,
    { focalX: -3, focalY: 7, zoom: 9 },
    { left: 0, top: -2400, width: 3200, height: 3200 },
  ],
  ["takes no zoom for 1", screen, { focalX: 0.3, focalY: 0.3, zoom: 0 }, { left: 0, top: 0, ...screen }],
])("an image %s", (_case, image, placement, place) => {
  expect(placeImage(image, screen, placement)).toEqual(place);
});

const at = (...points: [number, number][]) => points.map(([pageX, pageY]) => ({ pageX, pageY }));

test("the image follows one finger as far as there is more of it", () => {
  const grip = gripImage(centred, at([100, 100]));
  const before = placeImage(wide, screen, centred);
  const moved = moveImage(grip, at([160, 300]), wide, screen);
  expect(placeImage(wide, screen, moved)).toEqual({ ...before, left: before.left + 60 });
  expect(moveImage(grip, at([900, 100]), wide, screen)).toEqual({ focalX: 0, focalY: 0.5, zoom: 1 });
  expect(moveImage(grip, at([160, 300]), screen, screen)).toEqual(centred);
});

test("two fingers zoom and move at once, within limits", () => {
  const grip = gripImage(centred, at([100, 100], [200, 100]));
  const zoomed = moveImage(grip, at([50, 150], [250, 150]), wide, screen);
  expect(zoomed.zoom).toBe(2);
  expect(placeImage(wide, screen, zoomed).top).toBeCloseTo(-400 + 50);
  expect(moveImage(grip, at([0, 100], [900, 100]), wide, screen).zoom).toBe(4);
  expect(moveImage(grip, at([149, 100], [151, 100]), wide, screen).zoom).toBe(1);
});

test.each([
  [{ width: 2048, height: 1000 }, []],
  [{ width: 3000, height: 3000 }, [{ resize: { width: 2048 } }]],
  [{ width: 3000, height: 4000 }, [{ resize: { height: 2048 } }]],
])("an image of %p is uploaded whole and no larger than needed", async (size, resizing) => {
  Object.assign(scriptedImages, { size, encoded: [7], steps: [] });
  const look = { focalX: 0.2, focalY: 0.9, zoom: 1.5, surfaceTransparency: 0.4 };
  const draft = await createChatBackgroundDraft(files.join(files.temporary, "picked.jpg"), look);
  const factor = Math.min(1, 2048 / Math.max(size.width, size.height));
  const saved = { width: Math.round(size.width * factor), height: Math.round(size.height * factor) };
  expect(draft).toMatchObject({ ...look, ...saved, mimeType: "image/jpeg" });
  expect(draft.content).toHaveLength(7);
  const encoding = { encode: { mimeType: "image/jpeg", quality: 0.85 }, size: saved };
  expect(scriptedImages.steps).toEqual([...resizing, encoding]);
});
