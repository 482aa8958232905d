/*
 * Follows a crop from the stage to the encoded file. The first tests check the geometry with one
 * photo in the three modes: limits of moving and zooming, dragging of edges, and conversion to
 * bitmap pixels. The last group runs the cropper against scripted images, and counts the encodings
 * to show when a file is passed on as it is, converted or reused.
 */
import { files } from "@/platform/files";
import { scriptedImages } from "@/platform/images.node";
import {
  clampTranslation,
  cropSetup,
  grabbedEdges,
  lowestZoom,
  resizeBounds,
  resolveAvatarCrop,
  resolveAvatarPlacement,
  resolveStickerCrop,
} from "./cropGeometry";
import { createImageCropper, type CropRequest } from "./cropImage";

// A stage of 400 by 340 leaves the crop frame 320 by 300.
const stage = { width: 400, height: 340 };
const photo = { width: 1200, height: 800 };
/**
 * The photo is contained in the 320 by 300 room at 320 / 1200, which makes it 320 wide and about
 * 213 high.
 */
const sticker = cropSetup("free", photo, stage);
/**
 * The square has a side of 300, and the photo covers it at 300 / 800 = 0.375.
 */
const avatar = cropSetup("square", photo, stage);
const whole = cropSetup("fit", photo, stage);
const viewOf = ({ cover, initialScale }: typeof avatar, changes = {}) => ({
  cover,
  scale: initialScale,
  translateX: 0,
  translateY: 0,
  ...changes,
});

test("an avatar keeps its square covered, and a whole image its centre in it", () => {
  expect(avatar.cover).toEqual({ width: 450, height: 300 });
  // The cover is 450 wide over a square of 300, so it may move (450 - 300) / 2 = 75 either way. At
  // scale 0.5 it is only 225 wide, too small to cover the square, and goes to the middle. In fit
  // mode the centre may go as far as the frame's edge, at 150.
  const clampX = (value: number, setup = avatar, scale = 1) =>
    clampTranslation(value, setup.cover.width * scale, "x", setup, setup.initialBounds);
  expect([clampX(500), clampX(-500), clampX(20), clampX(500, avatar, 0.5), clampX(500, whole)]).toEqual([
    75, -75, 20, 0, 150,
  ]);
  expect([lowestZoom(avatar, avatar.initialBounds, false), lowestZoom(whole, whole.initialBounds, false)]).toEqual([
    1,
    whole.initialScale * 0.2,
  ]);
});

test("the frame takes hold near its edges and stays within image, stage and least size", () => {
  const { left, right, top, bottom } = sticker.initialBounds;
  expect(right - left).toBe(320);
  // The left edge holds within a distance of 18, so 19 below grabs nothing.
  expect(grabbedEdges(left + 18, 0, sticker.initialBounds)).toEqual({ x: -1, y: 0 });
  expect(grabbedEdges(right - 5, bottom + 5, sticker.initialBounds)).toEqual({ x: 1, y: 1 });
  expect(grabbedEdges(left + 19, 0, sticker.initialBounds)).toEqual({ x: 0, y: 0 });
  // Midway between both edges, the finger takes hold of the right one.
  expect(grabbedEdges(0, 0, { left: -10, right: 10, top: -80, bottom: 80 }).x).toBe(1);

  // Drags only the left edge. The vertical movement of 50 must have no effect, as no horizontal
  // edge is held.
  const pulled = (x: number, view = viewOf(sticker)) =>
    resizeBounds({ left: -100, right: 100, top, bottom }, { x: -1, y: 0 }, { x, y: 50 }, sticker, view);
  // Pulled far to the right, the edge stops 32 short of the other one, at 100 - 32 = 68.
  expect(pulled(500)).toEqual({ left: 68, right: 100, top, bottom });
  expect(pulled(-500).left).toBe(-160);
  // The image moved by 30 now begins at 30 - 160 = -130, which stops the edge before the stage
  // does.
  expect(pulled(-500, viewOf(sticker, { translateX: 30 })).left).toBe(-130);
});

test("one road leads from the stage to the bitmap", () => {
  expect(resolveStickerCrop(viewOf(sticker), sticker.initialBounds, photo)).toEqual({ x: 0, y: 0, ...photo });
  expect(resolveAvatarCrop(viewOf(avatar), avatar.initialBounds, photo)).toEqual({
    x: 200,
    y: 0,
    width: 800,
    height: 800,
  });
  // At scale 2 the photo is drawn 900 wide, so one point on the stage is 1200 / 900 pixels. The
  // left edge gives 600 + (-150 - 150) * 4 / 3 = 200, the top 400 + (-150 + 75) * 4 / 3 = 300.
  const moved = viewOf(avatar, { scale: 2, translateX: 150, translateY: -75 });
  expect(resolveAvatarCrop(moved, avatar.initialBounds, photo)).toEqual({ x: 200, y: 300, width: 400, height: 400 });
  const placement = resolveAvatarPlacement(viewOf(whole), whole.initialBounds, photo);
  expect(placement.width).toBeCloseTo(1);
  // The whole photo is 300 by 200 in a square of 300, which leaves 50 above it: 50 / 300 = 1 / 6.
  expect(placement.y).toBeCloseTo(1 / 6);
});

describe("confirming", () => {
  const uri = `${files.cache}picked`;
  const compose = jest.fn();
  const request: CropRequest = { mode: "free", view: viewOf(sticker), bounds: sticker.initialBounds, color: "#FFFFFF" };
  const encodings = () => scriptedImages.steps.flatMap((step) => ("encode" in step ? [step] : []));
  // Clears the recorded steps, so each test counts only its own encodings.
  beforeEach(async () => {
    await files.writeText(uri, "the picked file");
    Object.assign(scriptedImages, { encoded: [], steps: [], size: photo });
  });

  // The columns are the picked type, the resulting type, the length of the content and the number
  // of encodings. 15 is the length of "the picked file", so PNG and GIF leave as they came.
  test.each([
    ["image/png", "image/png", 15, 0],
    ["image/gif", "image/gif", 15, 0],
    ["image/heic", "image/jpeg", 1, 1],
    ["image/webp", "image/png", 1, 1],
  ])("an untouched %s sticker leaves as %s", async (from, to, bytes, encoded) => {
    const draft = await createImageCropper({ uri, mimeType: from }, compose)(request);
    expect([draft.mimeType, draft.content.length, encodings().length]).toEqual([to, bytes, encoded]);
  });

  test("an avatar with clear areas is drawn on white", async () => {
    compose.mockResolvedValue(uri);
    // The black is there to be ignored: outside fit mode the requested colour doesn't count.
    const square = { ...request, mode: "square", view: viewOf(avatar), bounds: avatar.initialBounds, color: "#000000" };
    const draft = await createImageCropper({ uri, mimeType: "image/png" }, compose)(square as CropRequest);
    const placement = { x: 0, y: 0, width: 1, height: 1 };
    expect(compose).toHaveBeenCalledWith({ uri: expect.any(String), placement, color: "#FFFFFF" });
    expect(draft.mimeType).toBe("image/jpeg");
    // A PNG of the cut is encoded first, and the composed picture then becomes the JPEG.
    expect(encodings().map(({ encode }) => encode.mimeType)).toEqual(["image/png", "image/jpeg"]);
  });

  test("the same cut is encoded once, another anew", async () => {
    const crop = createImageCropper({ uri, mimeType: "image/jpeg" }, compose);
    const square = { ...request, mode: "square", view: viewOf(avatar), bounds: avatar.initialBounds } as const;
    const first = await crop(square);
    // The same object comes back although the colour differs, since a square cut doesn't depend on
    // it.
    expect(await crop({ ...square, color: "#000000" })).toBe(first);
    expect(await crop({ ...square, view: viewOf(avatar, { translateX: 40 }) })).not.toBe(first);
    // Three calls lead to two encodings.
    expect(encodings().map(({ encode, size }) => [encode, size])).toEqual(
      Array(2).fill([
        { mimeType: "image/jpeg", quality: 0.85 },
        { width: 512, height: 512 },
      ]),
    );
  });
});
