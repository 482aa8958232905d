/*
 * Checks how an image attachment gets from the device's store to a download and on to the server's
 * address, using a content server that runs for all tests here. `stepsOf` records the state that
 * `storedImage` gives at once, followed by each change from `resolveImage`. The local store and
 * the request log are emptied before each test, but content put on the server isn't, so an
 * attachment that has to be missing there needs an id that no other test fills.
 */
import { attachmentAddress, resetLocalAttachmentStore } from "@/data/media/attachments";
import { startContentServer } from "@/data/media/contentServer.testing";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { env } from "@/platform/env";
import { afterImageFailure, imageBox, resolveImage, storedImage, type AttachmentImage } from "./attachmentImage";

const anImage = (id: string, changes: Partial<ChatAttachment> = {}): ChatAttachment => ({
  id,
  client_attachment_id: `c-${id}`,
  file_name: "photo.jpg",
  mime_type: "image/jpeg",
  size: 0,
  content_sha256: "",
  ...changes,
});

/** A PNG's first bytes, which tell its size. */
function aPNGHeader(width: number, height: number): Uint8Array {
  // A PNG starts with an 8-byte signature, and its width and height are big-endian 32-bit numbers
  // at offsets 16 and 20. The bytes between stay zero.
  const header = Buffer.alloc(24);
  // Latin-1 writes `\x89` as one byte; UTF-8 would make it two and shift the signature.
  header.write("\x89PNG\r\n\x1a\n", "latin1");
  header.writeUInt32BE(width, 16);
  header.writeUInt32BE(height, 20);
  return header;
}

async function stepsOf(attachment: ChatAttachment, token = "token") {
  const steps: AttachmentImage[] = [storedImage(attachment)];
  // A step holds only the changed fields, so it is laid over the state before it to get a complete
  // one.
  await resolveImage(attachment, token, (step) => steps.push({ ...steps.at(-1)!, ...step }));
  return steps;
}

let server: Awaited<ReturnType<typeof startContentServer>>;
beforeAll(async () => (server = await startContentServer()));
afterAll(() => server.close());
beforeEach(async () => {
  jest.spyOn(console, "warn").mockReset();
  await resetLocalAttachmentStore();
  server.requests.length = 0;
});

test("an image is downloaded once, shows a small copy from then on, and its size is known at the next look", async () => {
  server.content.set("/message-attachments/content?attachment_id=7", aPNGHeader(960, 640));
  // The three states are: nothing stored, the whole file downloaded, and the small copy made.
  const [before, downloaded, small] = await stepsOf(anImage("7"));
  expect(before).toMatchObject({ full: "", preview: "", size: { width: 240, height: 150 } });
  expect(downloaded!.preview).toBe(downloaded!.full);
  // The 960 by 640 picture gets a copy half as wide and high, and the reported size is the copy's.
  expect(small).toMatchObject({ full: downloaded!.full, size: { width: 480, height: 320 } });
  expect(storedImage(anImage("7"))).toEqual(small);
  await stepsOf(anImage("7"));
  // The second run finds the stored file, so the count stays at the first run's single request.
  expect(server.requests).toHaveLength(1);
});

test("a moving picture keeps moving: its small copy only tells its size", async () => {
  server.content.set("/message-attachments/content?attachment_id=6", aPNGHeader(960, 640));
  // The capitals check that the type is matched without regard to case.
  const moving = anImage("6", { mime_type: "image/GIF" });
  const last = (await stepsOf(moving)).at(-1)!;
  expect(last).toMatchObject({ preview: last.full, size: { width: 480, height: 320 } });
  expect(storedImage(moving)).toEqual(last);
});

test("without its file an image comes from the server's address, and without a token it waits", async () => {
  // The server has no content for this id, so the download fails and the last step switches to the
  // remote source.
  expect((await stepsOf(anImage("8"))).at(-1)).toMatchObject({ full: "", remote: true });
  // With an empty token `resolveImage` returns before any change, leaving the starting state
  // alone.
  expect(await stepsOf(anImage("8"), "")).toHaveLength(1);
  // A slash at the end of the base is dropped, so the expected address doesn't get two in a row.
  const base = env.apiBaseUrl.replace(/\/$/, "");
  expect(attachmentAddress(anImage("8"))).toBe(`${base}/message-attachments/content?attachment_id=8`);
  // The `social:` prefix selects another path and isn't part of the id that is sent.
  expect(attachmentAddress(anImage("social:9"))).toBe(`${base}/social/attachments/content?attachment_id=9`);
});

test("a source that can't be read gives way to the next", () => {
  const image = { full: "full", preview: "small", size: { width: 1, height: 1 }, remote: false, failed: false };
  const tries = [image];
  // Three failures lead from the small copy to the full file, then to the server, then to giving
  // up.
  for (let attempt = 0; attempt < 3; attempt++) tries.push(afterImageFailure(tries.at(-1)!));
  expect(tries.map(({ preview, remote, failed }) => [preview, remote, failed])).toEqual([
    ["small", false, false],
    ["full", false, false],
    ["", true, false],
    ["", true, true],
  ]);
});

test("images fill their box and keep their proportions", () => {
  // For a window 400 wide, 400 * 0.82 - 32 is 296, so the box is capped at 240 by 320. The square
  // grows by 2.4 to fill the width.
  expect(imageBox({ width: 100, height: 100 }, 400)).toEqual({ width: 240, height: 240 });
  // Here the height is the limit: 320 / 4000 is 0.08, which makes the width 80.
  expect(imageBox({ width: 1000, height: 4000 }, 400)).toEqual({ width: 80, height: 320 });
});
