import { imageScope } from "@/data/media/imageBlobs";
import { toBase64 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { skinPreviewStorage as storage } from "./previewStorage";

const folder = files.join(files.documents, "skin-previews");
const scope = "account";

/** The start of a PNG file, as large as its header says, told apart by one letter. */
function png(name: string, width = 3, height = 2): string {
  const bytes = new Uint8Array(30);
  const view = new DataView(bytes.buffer);
  view.setUint32(16, width);
  view.setUint32(20, height);
  bytes[29] = name.charCodeAt(0);
  return toBase64(bytes);
}
const pictures = async () => files.list(files.join(files.documents, "skin-image-blobs-v1", await imageScope(scope)));
const countImages = async () => (await pictures()).filter((name) => name.endsWith(".image")).length;

beforeEach(async () => {
  for (const name of ["skin-previews", "skin-image-blobs-v1"]) await files.delete(files.join(files.documents, name));
});

test("a slot keeps its latest picture; a picture of two slots is stored once, and goes with the last of them", async () => {
  const uri = await storage.write("one", "v1", png("a"), scope);
  expect(await storage.write("two", "v1", png("a"), scope)).toBe(uri);
  expect(await storage.readImage(uri)).toEqual({ data: png("a"), mimeType: "image/png", width: 3, height: 2 });
  expect(await storage.readSize(uri)).toEqual({ width: 3, height: 2 });
  expect(await countImages()).toBe(1);

  await storage.write("one", "v2", png("b"), scope);
  expect([await storage.read("one", "v1", scope), await storage.readLatest("two")]).toEqual([
    undefined,
    { uri, fingerprint: "v1" },
  ]);
  await storage.write("two", "v2", png("b"), scope);
  expect(await countImages()).toBe(1);
});

test("of two writers the newer one wins", async () => {
  const late = storage.write("one", "v1", png("a"), scope);
  const newer = storage.write("one", "v2", png("b"), scope);
  await expect(late).rejects.toThrow("UI_PREVIEW_CANCELLED");
  const uri = await newer;
  expect(await storage.readLatest("one")).toEqual({ uri, fingerprint: "v2" });
  await expect(storage.write("one", "v3", png("c"), scope, AbortSignal.abort())).rejects.toThrow(
    "UI_PREVIEW_CANCELLED",
  );
});

test("a picture of an earlier version moves in; a damaged record counts as none", async () => {
  const earlier = files.join(folder, "one-v1.png");
  await files.writeBytes(earlier, Buffer.from(png("a"), "base64"));
  await files.writeText(files.join(folder, "one.json"), JSON.stringify({ fingerprint: "v1" }));
  const uri = await storage.read("one", "v1", scope);
  expect((await storage.readImage(uri!)).data).toBe(png("a"));
  expect(await files.info(earlier)).toBeUndefined();

  for (const damaged of ["{", "[]", '{"fingerprint":"../x"}', '{"fingerprint":"v1","blob":{"scope":"..","hash":""}}']) {
    await files.writeText(files.join(folder, "one.json"), damaged);
    expect(await storage.readLatest("one")).toBeUndefined();
    expect(await storage.write("one", "v1", png("a"), scope)).toBe(uri);
  }
});

test("the list of fingerprints holds for just what it was made from", async () => {
  await storage.writeIndex("one", "key", ["a", "b"]);
  expect([await storage.readIndex("one", "key"), await storage.readIndex("one", "other")]).toEqual([
    ["a", "b"],
    undefined,
  ]);
  await files.writeText(files.join(folder, "one-source.json"), '{"key":"key","fingerprints":[1]}');
  expect(await storage.readIndex("one", "key")).toBeUndefined();
});
