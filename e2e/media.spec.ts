/*
 * Checks in a real browser how the gallery pages handle pictures: picking and sending, cropping,
 * full-screen viewing and loading again after a failure. The pictures are made in code, so a test
 * knows their bytes or the colour of each point before the page touches them. The crop tests share
 * one path: pick the chart, move it, measure frame and image on the screen, press "Done", and
 * compare the pixels of the result with the colours computed from those measurements. The
 * measuring has to come before "Done", since it needs the frame on the screen.
 */
import { crc32, deflateSync } from "node:zlib";
import type { Locator, Page } from "@playwright/test";
import { expect, galleryTest as test } from "./fixtures";
import { pinch } from "./touch";

// The two-finger gestures in spread need pages that take touch input. The drags still use the
// mouse.
test.use({ hasTouch: true });

type Pixel = readonly [number, number, number];
type Picked = { name: string; mimeType: string; buffer: Buffer };

/**
 * The path may carry a query, as in "crop?target=user&empty=1", which sets up the page for the
 * test.
 */
const open = (page: Page, path: string) => page.goto(`/media/${path}`);

async function choose(page: Page, button: string, files: Picked[]) {
  // The wait starts before the click and is awaited after it. Awaiting it here would hang, as
  // nothing has opened the picker yet, and starting it after the click could miss the event.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: button }).click();
  await (await chooser).setFiles(files);
}

/**
 * Writes the PNG format by hand: signature, header, one block of compressed rows, end. pixelAt is
 * asked once for each pixel and may give fractions, which Buffer.from cuts off: 1.0625 is stored
 * as 1.
 */
function aPNG(width: number, height: number, pixelAt: (x: number, y: number) => Pixel): Buffer {
  // The length counts the data alone, but the checksum covers the type and the data. A decoder
  // refuses the file if the two are mixed up.
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    check.writeUInt32BE(crc32(body));
    return Buffer.concat([length, body, check]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits for each channel and colour type 2, which is RGB without alpha. The last three
  // header bytes stay 0, the standard choice for compression, filter and interlacing.
  header.set([8, 2], 8);
  // Each row starts with a 0, meaning that it is stored unfiltered, and goes on with three bytes
  // for each pixel. A picture 40 wide has rows of 1 + 120 = 121 bytes.
  const rows = Array.from({ length: height }, (_row, y) =>
    Buffer.from([0, ...Array.from({ length: width }, (_column, x) => pixelAt(x, y)).flat()]),
  );
  // With latin1, \x89 stays a single byte. UTF-8 would turn it into two and spoil the signature.
  const signature = Buffer.from("\x89PNG\r\n\x1a\n", "latin1");
  const data = deflateSync(Buffer.concat(rows));
  return Buffer.concat([signature, chunk("IHDR", header), chunk("IDAT", data), chunk("IEND", Buffer.alloc(0))]);
}

/** A GIF with one pixel, and comments of about this many bytes. */
function aGIF(bytes: number): Buffer {
  // A GIF comment comes in blocks of one length byte and up to 255 bytes of text, so a full block
  // takes 256 bytes.
  const remark = Buffer.concat([Buffer.from([255]), Buffer.alloc(255, "x")]);
  // Rounds up to whole blocks: 400,000 / 256 = 1562.5 gives 1563 blocks, or 400,128 bytes plus the
  // fixed parts around them.
  const remarks = Array.from({ length: Math.ceil(bytes / 256) }, () => remark);
  return Buffer.concat([
    Buffer.from("47494638396101000100800000ff0000ffffff21fe", "hex"),
    ...remarks,
    Buffer.from("002c00000000010001000002024401003b", "hex"),
  ]);
}

/** A photo with the grain of a real sensor: only grain makes a JPEG this large. */
async function aPhoto(page: Page, width: number, height: number, quality: number): Promise<Buffer> {
  // The function runs inside the page and can hand back only what can be serialised, so the JPEG
  // travels as base64 text and becomes a Buffer again outside.
  const content = await page.evaluate(
    async ([w, h, q]) => {
      const canvas = new OffscreenCanvas(w, h);
      const surface = canvas.getContext("2d")!;
      const image = surface.createImageData(w, h);
      // A fixed start gives the same grain in each run, so the size of the photo doesn't vary by
      // chance.
      let seed = 1;
      for (let at = 0; at < image.data.length; at += 4) {
        // The product stays below 2^53, so the arithmetic is exact. The first step gives 48271.
        seed = (seed * 48271) % 2147483647;
        // The brightness climbs from 90 at the top to almost 180 at the bottom, plus a grain of 0
        // to 35, so nothing is clipped at 255. For the first pixel it is 90 + 0 + 48271 % 36 =
        // 121.
        const light = 90 + ((at / 4 / w) * 90) / h + (seed % 36);
        image.data.set([light, light * 0.9, light * 0.8, 255], at);
      }
      surface.putImageData(image, 0, 0);
      const reader = new FileReader();
      reader.readAsDataURL(await canvas.convertToBlob({ type: "image/jpeg", quality: q }));
      // Setting onload after the read has begun is early enough, because the event arrives in a
      // later task.
      await new Promise((resolve) => (reader.onload = resolve));
      return String(reader.result).split(",")[1]!;
    },
    [width, height, quality] as const,
  );
  return Buffer.from(content, "base64");
}

/** Dark text on a transparent ground, as long as the screenshot of a whole conversation. */
const aLongSketch = (page: Page, width: number, height: number) =>
  page.evaluate(
    async ([w, h]) => {
      // The canvas is never filled, so everything between the letters stays transparent.
      const canvas = new OffscreenCanvas(w, h);
      const surface = canvas.getContext("2d")!;
      surface.font = "30px sans-serif";
      // The long digits differ from line to line, which keeps the PNG from packing too well. A
      // height of 20,000 gives 454 lines, the last at 19,992.
      for (let y = 60; y < h; y += 44)
        surface.fillText(`Line ${y}: ${Math.sin(y) * 1e15} ${Math.cos(y) * 1e15}`, 40, y);
      const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: "image/png" })).arrayBuffer());
      // Makes one character of each byte, so the caller has to decode the text as latin1 to get
      // the same bytes back.
      return Array.from(bytes, (byte) => String.fromCharCode(byte)).join("");
    },
    [width, height] as const,
  );

test("a long screenshot stays readable, clear areas stay clear, and a text that is called a photo is refused", async ({
  page,
}) => {
  await open(page, "attachments");
  // Name and type both claim a JPEG, so only a look at the content can tell that this is none. The
  // next pick uses the same page, which must still work after the refusal.
  await choose(page, "Add photos", [{ name: "notes.jpg", mimeType: "image/jpeg", buffer: Buffer.from("Dear diary") }]);
  await expect(page.getByRole("alert")).toContainText("This image couldn't be read. Try another one.");

  const buffer = Buffer.from(await aLongSketch(page, 1080, 20_000), "latin1");
  // Checks the sketch itself: if it came out small, the rest of the test would prove less.
  expect(buffer.length).toBeGreaterThan(256 * 1024);
  await choose(page, "Add photos", [{ name: "talk.png", mimeType: "image/png", buffer }]);
  await page.getByRole("button", { name: "Send" }).click();
  // The file was converted, and the ending of its name has to follow the new type.
  await expect(page.getByTestId("sent")).toHaveText(["talk.webp image/webp"]);
  const sent = await page
    .getByTestId("sent-image")
    .locator("img")
    .evaluate(async (image: HTMLImageElement) => {
      await image.decode();
      const { naturalWidth: width, naturalHeight: height } = image;
      // Only the corner pixel is read, so a surface 200 high will do for an image that may be many
      // thousand high.
      const surface = new OffscreenCanvas(width, 200).getContext("2d")!;
      surface.drawImage(image, 0, 0);
      return { width, height, corner: [...surface.getImageData(0, 0, 1, 1).data] };
    });
  // 540 is half of the original width, so the text may shrink to half its size but no further. The
  // ratio of about 18.5 has to hold within 0.05, so nothing was cut off.
  expect(sent.width).toBeGreaterThanOrEqual(540);
  expect(sent.height / sent.width).toBeCloseTo(20_000 / 1080, 1);
  // The text starts 40 pixels from the left, so the corner was never painted. An alpha of 0 shows
  // that it wasn't filled with a colour on the way.
  expect(sent.corner[3]).toBe(0);
});

test("a large photo goes out small in the fewest passes, a GIF and a small PNG as they are", async ({ page }) => {
  const encoded: number[] = [];
  // Listens before the page opens, so that no record is missed. The arguments are handles into the
  // page and have to be fetched one by one; record is read only once the tag fits, as other
  // messages may have no second argument.
  page.on("console", async (message) => {
    const [tag, record] = await Promise.all(message.args().map((argument) => argument.jsonValue()));
    if (tag === "[OstrelImagePerf]" && record.stage === "jpeg_encoded") encoded.push(record.bytes);
  });
  await open(page, "attachments");
  const photo = await aPhoto(page, 3600, 2700, 0.93);
  expect(photo.length).toBeGreaterThan(3.5 * 1024 * 1024);
  const gif = aGIF(400_000);
  const png = aPNG(40, 30, () => [200, 80, 60]);
  await choose(page, "Add photos", [
    { name: "IMG_1.HOLIDAY.jpeg", mimeType: "image/jpeg", buffer: photo },
    { name: "wave.gif", mimeType: "image/gif", buffer: gif },
    { name: "dot.png", mimeType: "image/png", buffer: png },
  ]);
  await page.getByRole("button", { name: "Send" }).click();
  // Only the last ending changes, from .jpeg to .jpg; the dot inside the name stays.
  await expect(page.getByTestId("sent")).toHaveText([
    "IMG_1.HOLIDAY.jpg image/jpeg",
    "wave.gif image/gif",
    "dot.png image/png",
  ]);
  const contents = await page
    .getByTestId("sent-image")
    .locator("img")
    .evaluateAll((images) => images.map((image) => (image as HTMLImageElement).src.split(",")[1]!));
  const sent = contents.map((content) => Buffer.from(content, "base64"));
  expect(sent[0]!.length).toBeLessThanOrEqual(1024 * 1024);
  // What was sent is the last JPEG that was encoded, so no pass came after it.
  expect(sent[0]!.length).toBe(encoded.at(-1));
  // Each pass before the last was still over 1 MiB, so the work stopped at the first that fitted.
  // Passes of 2.0, 1.3 and 0.9 MiB would do; 2.0, 0.9 and 0.8 would fail.
  expect(encoded.slice(0, -1).every((bytes) => bytes > 1024 * 1024)).toBe(true);
  expect(sent[1]!.equals(gif) && sent[2]!.equals(png)).toBe(true);

  // All three places are taken now: no picker opens.
  await page.getByRole("button", { name: "Add photos" }).click();
  await expect(page.getByRole("alert")).toContainText("up to 3 photos");
});

/** A chart in which each point has its own colour. */
const WIDTH = 240;
const HEIGHT = 160;
/**
 * Red tells the column and green the row. One pixel to the right adds about 1.06 to red, one pixel
 * down about 1.59 to green, so a colour can be traced back to its place.
 */
const colorAt = (x: number, y: number): Pixel => [(x * 255) / WIDTH, (y * 255) / HEIGHT, 128];
const chart = { name: "chart.png", mimeType: "image/png", buffer: aPNG(WIDTH, HEIGHT, colorAt) };

/**
 * Gives the box in pixels of the window, the same measure that the mouse moves in.
 */
async function boxOf(element: Locator) {
  // Waits until what slides in has arrived.
  await (await element.elementHandle())!.waitForElementState("stable");
  return (await element.boundingBox())!;
}

/**
 * The colours that the crop frame shows. They come from positions measured on the screen, not from the editor's own
 * calculation.
 */
async function seenInFrame(page: Page) {
  const frame = await boxOf(page.getByTestId("crop-frame"));
  const image = await boxOf(page.getByTestId("crop-stage").locator("img"));
  // Takes parts of the frame from 0 to 1 and uses the boxes measured above, so it still answers
  // for that moment after the layout has changed. With a frame at 20 that is 350 wide and an image
  // at -165 that is 720 wide, x = 0.5 is 195 on the screen, half of the image, and so column 120.
  return (x: number, y: number) =>
    colorAt(
      ((frame.x + x * frame.width - image.x) / image.width) * WIDTH,
      ((frame.y + y * frame.height - image.y) / image.height) * HEIGHT,
    );
}

async function resultPixels(page: Page, places: (readonly [number, number])[]) {
  await expect(page.getByTestId("cropped")).toBeVisible();
  return page
    .getByTestId("cropped")
    .locator("img")
    .evaluate(async (element, wanted) => {
      // Decodes the file behind the image, so the pixels are those of the result and not of its
      // scaled display.
      const image = await createImageBitmap(await (await fetch((element as HTMLImageElement).src)).blob());
      const surface = new OffscreenCanvas(image.width, image.height).getContext("2d", { willReadFrequently: true })!;
      surface.drawImage(image, 0, 0);
      // Turns a part into a pixel and keeps it inside: with a side of 512, 0.98 gives 501, and 1
      // gives 511 instead of 512.
      const at = (part: number, side: number) => Math.min(side - 1, Math.floor(part * side));
      const pixels = wanted.map(([x, y]) =>
        [...surface.getImageData(at(x, image.width), at(y, image.height), 1, 1).data].slice(0, 3),
      );
      return { width: image.width, height: image.height, pixels };
    }, places);
}

const places = [
  [0.02, 0.02],
  [0.5, 0.5],
  [0.98, 0.02],
  [0.98, 0.98],
] as const;

/**
 * Compares by position, so both lists need the same order. The one channel that is farthest off
 * decides, and a difference below 8 is allowed for scaling and rounding.
 */
function expectSameColors(actual: number[][], expected: Pixel[]) {
  const farthest = Math.max(
    ...actual.flatMap((pixel, at) => pixel.map((part, of) => Math.abs(part - expected[at]![of]!))),
  );
  expect(farthest, JSON.stringify({ actual, expected })).toBeLessThan(8);
}

async function drag(page: Page, from: { x: number; y: number }, by: { x: number; y: number }) {
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(from.x + by.x / 2, from.y + by.y / 2, { steps: 4 });
  await page.mouse.move(from.x + by.x, from.y + by.y, { steps: 4 });
  // The pointer rests before it is released, so the drag doesn't end as a flick.
  await page.waitForTimeout(60);
  await page.mouse.up();
}

/** Two fingers, from one distance between them to another. */
async function spread(page: Page, centre: { x: number; y: number }, from: number, to: number) {
  // Both pairs share one centre, so only the distance changes: from 80 to 240 asks for three times
  // the size.
  await pinch(page, { ...centre, apart: from }, { ...centre, apart: to });
  await page.waitForTimeout(300);
}

test("an avatar holds exactly what the frame showed after a drag and a pinch", async ({ page }) => {
  await open(page, "crop?target=user&empty=1");
  await choose(page, "Photo library", [chart]);
  const stage = await boxOf(page.getByTestId("crop-stage"));
  const centre = { x: stage.x + stage.width / 2, y: stage.y + stage.height / 2 };
  const before = (await boxOf(page.getByTestId("crop-stage").locator("img"))).width;
  await spread(page, centre, 80, 240);
  await drag(page, centre, { x: 70, y: -45 });
  const image = await boxOf(page.getByTestId("crop-stage").locator("img"));
  // Makes sure that the pinch did something; without a zoom the comparison below would prove
  // little.
  expect(image.width / before).toBeGreaterThan(1.5);

  // Measured before the window shrinks: the result has to match what the frame showed then, even
  // though the editor has been laid out anew since.
  const seen = await seenInFrame(page);
  // Makes the window smaller, as a keyboard does.
  await page.setViewportSize({ width: 390, height: 560 });
  await expect.poll(async () => (await boxOf(page.getByTestId("crop-stage"))).height).toBeLessThan(stage.height - 250);
  await page.getByRole("button", { name: "Done" }).click();
  const { pixels, ...size } = await resultPixels(page, [...places]);
  expect(size).toEqual({ width: 512, height: 512 });
  expectSameColors(
    pixels,
    places.map(([x, y]) => seen(x, y)),
  );
});

test("an image fits whole on a square of the chosen colour", async ({ page }) => {
  await open(page, "crop?empty=1");
  await choose(page, "Photo library", [chart]);
  await page.getByRole("radio", { name: "Fit" }).click();
  const color = page.getByRole("textbox", { name: "Background colour" });
  await color.fill("#12f");
  // The short form of a colour isn't accepted, so "Done" stays disabled until all six digits are
  // there.
  await expect(page.getByRole("button", { name: "Done" })).toBeDisabled();
  await color.fill("#1020F0");
  await page.getByRole("button", { name: "Done" }).click();
  // A chart of 240 by 160 fills two thirds of the square's height, which leaves a sixth free above
  // and below. So 0.05 and 0.95 hit the background, and 0.02 of the width is about column 5 of the
  // chart.
  const { pixels } = await resultPixels(page, [
    [0.5, 0.05],
    [0.5, 0.5],
    [0.02, 0.5],
    [0.5, 0.95],
  ]);
  const background: Pixel = [16, 32, 240];
  expectSameColors(pixels, [background, colorAt(120, 80), colorAt(5, 80), background]);
});

test("a sticker keeps its file until an edge is dragged, and a refused one is handed over again as it was", async ({
  page,
}) => {
  await open(page, "crop?target=sticker&empty=1&fail=1");
  await choose(page, "Photo library", [chart]);
  await expect(page.getByTestId("crop-frame")).toBeVisible();
  await page.getByRole("button", { name: "Done" }).click();
  await expect(page.getByRole("alert")).toHaveText("The server is busy. Try again.");
  await page.getByRole("button", { name: "Done" }).click();
  // The size is that of the picked file, so it wasn't encoded again. The last number is 2 after
  // two presses of "Done", so the refused try counts too.
  await expect(page.getByTestId("result")).toHaveText(`image/png ${chart.buffer.length} 2`);
  await expect(page.getByText("the very same")).toBeVisible();

  await page.getByRole("button", { name: "Open" }).click();
  await choose(page, "Photo library", [chart]);
  const frame = await boxOf(page.getByTestId("crop-frame"));
  // Takes hold just inside the left edge and pulls it to about the middle, so roughly half of the
  // frame is left.
  await drag(page, { x: frame.x + 4, y: frame.y + frame.height / 2 }, { x: frame.width / 2, y: 0 });
  const seen = await seenInFrame(page);
  const left = (await boxOf(page.getByTestId("crop-frame"))).width / frame.width;
  expect(left).toBeLessThan(0.6);
  await page.getByRole("button", { name: "Done" }).click();
  // Waits for the third result first, since resultPixels would be content with an image that is
  // still there from the second.
  await expect(page.getByTestId("result")).toHaveText(/ 3$/);
  const { pixels, ...size } = await resultPixels(page, [...places]);
  // The expected width comes from the measured frame, not from a fixed half: with 0.5 left it
  // would be 120 by 160.
  expect(size).toEqual({ width: Math.round(left * WIDTH), height: HEIGHT });
  expectSameColors(
    pixels,
    places.map(([x, y]) => seen(x, y)),
  );
});

test("the viewer turns pages, zooms, and closes by a pull or a tap", async ({ page }) => {
  await open(page, "viewer");
  const state = page.getByTestId("page");
  const area = page.getByLabel("Full-screen image");
  const centre = { x: 195, y: 422 };
  await expect(area).toBeVisible();
  await drag(page, { x: 330, y: 422 }, { x: -260, y: 4 });
  await expect(state).toHaveText("open 1");
  await drag(page, centre, { x: 60, y: 4 });
  // The state already reads "open 1", so the check would pass at once. The pause gives a wrong
  // turn of the page time to show.
  await page.waitForTimeout(250);
  await expect(state).toHaveText("open 1");

  const image = area.locator("img").nth(2);
  const before = (await boxOf(image)).width;
  await spread(page, centre, 30, 380);
  // The fingers ask for more than twelve times the size, but the zoom ends at 4.
  expect((await boxOf(image)).width / before).toBeCloseTo(4, 1);
  await spread(page, centre, 380, 20);
  await expect(state).toHaveText("open 1");

  // A pull of 60 is too short to close the viewer; the one of 190 below is enough.
  await drag(page, centre, { x: 3, y: 60 });
  await page.waitForTimeout(250);
  await expect(state).toHaveText("open 1");
  await drag(page, centre, { x: 3, y: 190 });
  await expect(state).toHaveText("closed 1");
  await page.getByRole("button", { name: "Open" }).click();
  await area.click();
  await expect(area).toBeHidden();
});

test("a social image that failed loads again on a press, with the session's token", async ({ page }) => {
  const asked: (string | undefined)[] = [];
  await page.route("**/social/**", async (route) => {
    const address = new URL(route.request().url());
    asked.push(`${address.pathname}${address.search} ${route.request().headers().authorization}`);
    const headers = { "Access-Control-Allow-Origin": "*" };
    // The request has been noted already, so the first one for an address counts 1 and fails, and
    // the second counts 2 and gets the image.
    if (asked.filter((entry) => entry === asked.at(-1)).length < 2) return route.fulfill({ status: 503, headers });
    return route.fulfill({ contentType: "image/png", headers, body: aPNG(300, 30, () => [90, 140, 120]) });
  });
  await open(page, "social");
  const image = page.getByRole("button", { name: "View image hills.png" });
  await expect(image).toHaveText("Couldn't load. Tap to retry");
  await expect(page.getByText("🦊🌿", { exact: true })).toBeVisible();
  await image.click();
  await expect(image.locator("img")).toBeVisible();
  const { width, height } = await boxOf(image.locator("img"));
  // The image is 300 by 30, ten times as wide as high, but its place on the page is only twice as
  // wide as high.
  expect(width / height).toBeCloseTo(2, 1);
  // Sorted, because the order of the requests isn't fixed. The attachment was asked for twice, the
  // failure and the retry, and the avatar once.
  expect(asked.sort()).toEqual([
    "/social/attachments/content?attachment_id=7 Bearer gallery",
    "/social/attachments/content?attachment_id=7 Bearer gallery",
    "/social/avatars/content?actor_id=2&avatar_ref=ref%202 Bearer gallery",
  ]);
  // The same button that loaded the image again now opens it.
  await image.click();
  await expect(page.getByLabel("Full-screen image")).toBeVisible();
});
