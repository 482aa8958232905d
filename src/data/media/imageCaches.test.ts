/*
 * Runs the image caches against a local HTTP server and checks what callers get, what subscribers
 * see, which files remain and how often the server is asked. Holding the server's answers stops a
 * download midway, so that a draft, a reset or another picture can come in between. A second cache
 * on the same folder plays the part of the app after a restart.
 */
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { startContentServer } from "./contentServer.testing";
import { createImageCache, phoneStickerCache } from "./imageCaches";

/**
 * The extension of a stored file comes from its first four bytes: 137, 80, 78, 71 gives png, a
 * start of "GIF" gives gif, and anything else gives jpg.
 */
const PNG = new Uint8Array([137, 80, 78, 71, 13, 10, 26, 10]);
const GIF = new TextEncoder().encode("GIF89a");
const JPG = new Uint8Array([255, 216, 255, 224]);

let server: Awaited<ReturnType<typeof startContentServer>>;
beforeAll(async () => (server = await startContentServer()));
afterAll(() => server.close());

let count = 0;
let resource = "";
const newCache = () => createImageCache({ resource, referenceParameter: "ref" });
/**
 * The server looks up the raw request address, so the reference has to be encoded just as the
 * cache encodes it: "a/b c" becomes "a%2Fb%20c".
 */
const serve = (reference: string, image: Uint8Array) =>
  server.content.set(`/${resource}/content?ref=${encodeURIComponent(reference)}`, image);
const storedNames = async () =>
  (await files.list(files.documents + resource)).filter((name) => name !== "partial").sort();

beforeEach(() => {
  // A new number gives each test its own folder and addresses, so images that an earlier test
  // stored or served don't count here.
  resource = `images-${++count}`;
  server.requests.length = 0;
  platformFaults.reset();
});

test("an image is downloaded once, named by its content, and still there after a restart", async () => {
  const cache = newCache();
  serve("a/b c", PNG);
  serve("g", GIF);
  serve("w", JPG);
  const changes: string[] = [];
  const stop = cache.subscribe(" g ", () => changes.push(cache.getURI("g")));
  const [one, other] = await Promise.all([cache.materialize(" t ", "a/b c"), cache.materialize("t", "a/b c")]);
  expect(one).toBe(other);
  await cache.materialize("t", "g");
  stop();
  await cache.materialize("t", "w");
  expect(await storedNames()).toEqual(["a%2Fb%20c.png", "g.gif", "w.jpg"]);
  expect(changes).toEqual([cache.getURI("g")]);
  expect(server.requests).toHaveLength(3);
  expect(server.requests[0]!.authorization).toBe("Bearer t");

  await files.writeText(`${files.documents}${resource}/partial/g-1.part`, "cut short");
  // After a power cut, a file that was just written can be empty.
  await files.writeText(`${files.documents}${resource}/e.jpg`, "");
  const restarted = newCache();
  const shown = new Promise<void>((resolve) => restarted.subscribe("a/b c", resolve));
  // Asking creates the entry. Once the folder is read, the cache goes through its entries only, so
  // with the subscription alone the listener would not be called and the wait below would not end.
  expect(restarted.getURI("a/b c")).toBe("");
  await shown;
  expect(restarted.getSnapshot("a/b c")).toEqual({ uri: one, error: null });
  expect(await restarted.materialize("", "g")).toBe(cache.getURI("g"));
  expect(restarted.getURI("e")).toBe("");
  expect(server.requests).toHaveLength(3);
  expect(await files.list(`${files.documents}${resource}/partial`)).toEqual([]);
});

test("a failure shows until the next attempt and leaves no file", async () => {
  const cache = newCache();
  await expect(cache.materialize(" ", "a")).rejects.toThrow("image_cache_credentials_missing");
  expect(server.requests).toEqual([]);
  await expect(cache.materialize("t", "a")).rejects.toThrow("image_cache_download_failed");
  expect(cache.getSnapshot("a")).toEqual({ uri: "", error: new Error("image_cache_download_failed") });
  expect(await storedNames()).toEqual([]);
  serve("a", JPG);
  const errors: unknown[] = [];
  cache.subscribe("a", () => errors.push(cache.getSnapshot("a").error));
  await cache.materialize("t", "a");
  // The first null comes when the new attempt clears the old error, the second when the image is
  // stored.
  expect(errors).toEqual([null, null]);
  expect(await cache.materialize("t", " ")).toBe("");
});

test("whoever comes first becomes the image, and one success satisfies everybody", async () => {
  const cache = newCache();
  const answer = server.hold();
  const download = cache.materialize("t", "a");
  await server.requested();
  await cache.storeDraft("a", { content: PNG });
  expect(await download).toBe(cache.getURI("a"));
  // Nothing is served for "a", so the held download can't succeed any more. The entry has the
  // draft's image by now, which keeps that failure from showing.
  answer();
  await cache.storeDraft("a", { content: GIF });
  expect(await storedNames()).toEqual(["a.png"]);

  // A download isn't needed while a draft is being stored. If that fails, both callers get the failure.
  platformFaults.next("files.writeBytes", new Error("disk full"));
  // The draft counts as a producer before its first wait, so the call below starts no download and
  // shares the draft's outcome.
  const draft = cache.storeDraft("b", { content: PNG });
  const waiting = cache.materialize("t", "b");
  await expect(draft).rejects.toThrow("disk full");
  await expect(waiting).rejects.toThrow("disk full");
  expect(server.requests).toHaveLength(1);
});

test("a reset fails who waits, empties what screens show, and lets no late image in", async () => {
  const cache = newCache();
  await cache.storeDraft("kept", { content: PNG });
  const answer = server.hold();
  serve("late", PNG);
  // The expectation is attached at once because the rejection comes during the reset, before
  // `late` is awaited.
  const late = expect(cache.materialize("t", "late")).rejects.toThrow("image_cache_reset");
  await server.requested();
  const seen: string[] = [];
  cache.subscribe("kept", () => seen.push(cache.getURI("kept")));
  await cache.reset();
  answer();
  await late;
  expect(seen).toEqual([""]);
  expect(cache.getSnapshot("late")).toEqual({ uri: "", error: null });
  expect(await files.info(files.documents + resource)).toBeUndefined();
  await cache.materialize("t", "late");
  expect(await storedNames()).toEqual(["late.png"]);
});

test("a page full of stickers leaves the line open for other pictures", async () => {
  const answer = server.hold();
  const ids = Array.from({ length: 9 }, (_, index) => String(index));
  const stickers = Promise.allSettled(ids.map((id) => phoneStickerCache.materialize("t", id)));
  await server.requested(4);
  serve("photo", PNG);
  const photo = newCache().materialize("t", "photo");
  await server.requested(5);
  // Four of the nine stickers fill their limit, so the fifth request is the photo's. With a higher
  // limit it would be a sticker's.
  expect(server.requests[4]!.address).toContain("photo");
  answer();
  await photo;
  await stickers;
  expect(server.requests).toHaveLength(10);
});
