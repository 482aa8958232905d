import { attachmentsForEvent } from "@/data/drafts/attachmentDraft";
import { files } from "@/platform/files";
import { scriptedImages } from "@/platform/images.node";
import { compressChatImage, draftFile } from "./compressChatImage";

const KB = 1024;
const anImage = (size: number, changes = {}) => ({
  name: "IMG_0001.HEIC",
  uri: "file:///nowhere",
  mimeType: "image/heic",
  size,
  ...changes,
});

let records: { stage: string; reason?: string }[];
beforeEach(() => {
  records = [];
  jest.spyOn(console, "info").mockImplementation((_tag, record) => records.push(record));
  Object.assign(scriptedImages, { encoded: [], steps: [], size: { width: 4000, height: 3000 } });
});

test.each([
  ["small enough at full size", 4000, [900], 900, ["4000x3000"]],
  ["after one smaller copy", 4000, [1500, 700], 700, ["4000x3000", "2667x2000"]],
  [
    "the best of three where none is small enough",
    9000,
    [3000, 2000, 1200],
    1200,
    ["4000x3000", "2667x2000", "1778x1333"],
  ],
  ["nothing where every copy is larger", 300, [400], undefined, ["4000x3000"]],
])("%s", async (_case, original, encoded, result, sizes) => {
  scriptedImages.encoded = encoded.map((kilobytes) => kilobytes * KB);
  const upload = await compressChatImage(anImage(original * KB), "id");
  expect(upload && { ...upload, content: upload.content.length }).toEqual(
    result && {
      fileName: "IMG_0001.jpg",
      mimeType: "image/jpeg",
      size: result * KB,
      content: Math.ceil((result * KB) / 3) * 4,
    },
  );
  const encodings = scriptedImages.steps.flatMap((step) => ("encode" in step ? [step] : []));
  expect(encodings.map(({ size }) => `${size.width}x${size.height}`)).toEqual(sizes);
});

test("a PNG, which may have clear areas, goes out as WebP", async () => {
  const upload = await compressChatImage(anImage(900 * KB, { name: "sketch.png", mimeType: "image/png" }), "id");
  expect(upload).toMatchObject({ fileName: "sketch.webp", mimeType: "image/webp" });
  expect(scriptedImages.steps).toMatchObject([{ encode: { mimeType: "image/webp", quality: 0.9 } }]);
});

test("a long screenshot gets no narrower than can be read", async () => {
  Object.assign(scriptedImages, { size: { width: 884, height: 16_383 }, encoded: [2000 * KB, 1500 * KB] });
  await compressChatImage(anImage(9000 * KB, { mimeType: "image/png" }), "id");
  expect(scriptedImages.steps.at(-1)).toMatchObject({ size: { width: 589 } });
});

test("small images and other formats stay as they are, and a broken one fails with its code", async () => {
  expect(await compressChatImage(anImage(256 * KB), "id")).toBeUndefined();
  expect(await compressChatImage(anImage(3000 * KB, { mimeType: "image/gif" }), "id")).toBeUndefined();
  expect(records.flatMap(({ reason }) => reason ?? [])).toEqual(["small_image", "format"]);
  scriptedImages.encoded = [new Error("out of memory")];
  await expect(compressChatImage(anImage(3000 * KB), "id")).rejects.toThrow("image_compression_failed");
  expect(records.at(-1)?.stage).toBe("compression_failed");
});

test("a picked file is read when the message leaves, and not before", async () => {
  const uri = `${files.cache}note.txt`;
  await files.writeText(uri, "first");
  const draft = draftFile({ name: "note.txt", uri, mimeType: "text/plain", size: 5 }, "c-1");
  expect(draft.content).toBe("");
  expect(await attachmentsForEvent([draft])).toEqual([
    { client_attachment_id: "c-1", file_name: "note.txt", mime_type: "text/plain", content: "Zmlyc3Q=" },
  ]);
  await files.delete(uri);
  await expect(attachmentsForEvent([draft])).rejects.toThrow();
});
