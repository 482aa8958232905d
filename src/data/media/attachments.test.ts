import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { sha256, toBase64 } from "@/platform/crypto";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { shareSheet } from "@/platform/sharing.node";
import {
  deleteLocalAttachments,
  getCachedLocalAttachmentURI,
  getCachedLocalImagePreview,
  getLocalAttachmentMetadata,
  materializeLocalAttachment,
  materializeLocalImagePreview,
  openLocalAttachment,
  readLocalAttachmentBytes,
  resetLocalAttachmentStore,
  storeLocalAttachmentDraft,
} from "./attachments";
import { startContentServer } from "./contentServer.testing";
import { createMediaFolder } from "./mediaFolder";

const folder = `${files.documents}message-attachments`;
const addressOf = (id: string) => `/message-attachments/content?attachment_id=${id}`;
const storedNames = async () => (await files.list(folder)).filter((name) => name !== "partial").sort();
const textAt = async (uri: string) => new TextDecoder().decode(await readLocalAttachmentBytes(uri));

const anAttachment = (changes: Partial<ChatAttachment> = {}): ChatAttachment => ({
  id: "7",
  client_attachment_id: "c-7",
  file_name: "note.txt",
  mime_type: "text/plain",
  size: 0,
  content_sha256: "",
  ...changes,
});
const aDraft = (changes: Partial<ChatAttachmentDraft>): ChatAttachmentDraft => ({
  clientAttachmentId: "c-7",
  fileName: "photo.png",
  mimeType: "image/png",
  size: 0,
  content: "",
  uri: "",
  ...changes,
});

let server: Awaited<ReturnType<typeof startContentServer>>;
beforeAll(async () => (server = await startContentServer()));
afterAll(() => server.close());
beforeEach(async () => {
  jest.spyOn(console, "warn").mockReset();
  platformFaults.reset();
  await resetLocalAttachmentStore();
  server.requests.length = 0;
  server.content.clear();
});

test("a download is checked, shared by all who ask, and kept", async () => {
  server.content.set(addressOf("7"), "hello");
  const attachment = anAttachment({ size: 5, content_sha256: await sha256(new TextEncoder().encode("hello")) });
  expect(getCachedLocalAttachmentURI(attachment)).toBe("");
  const uris = await Promise.all([1, 2, 3].map(() => materializeLocalAttachment(" token ", attachment)));
  expect(new Set(uris)).toEqual(new Set([getCachedLocalAttachmentURI(attachment)]));
  expect(await textAt(uris[0]!)).toBe("hello");
  expect(server.requests).toEqual([{ address: addressOf("7"), authorization: "Bearer token" }]);
});

test.each([
  ["another status", { id: "8" }, "attachment_download_http_404"],
  ["another size", { size: 4 }, "attachment_download_size_mismatch"],
  ["another hash", { content_sha256: "0f" }, "attachment_download_hash_mismatch"],
])("%s is refused, leaves nothing and is fetched again", async (_case, changes, error) => {
  server.content.set(addressOf("7"), "hello");
  const damaged = anAttachment(changes);
  await expect(materializeLocalAttachment("token", damaged)).rejects.toThrow("attachment_download_failed");
  expect(console.warn).toHaveBeenCalledWith("[companion attachment] download failed", {
    attachmentId: damaged.id,
    error,
  });
  expect(await storedNames()).toEqual([]);
  await materializeLocalAttachment("token", anAttachment({ size: 5 }));
  expect(server.requests).toHaveLength(2);
});

test("files of social messages and with hostile names find their place", async () => {
  server.content.set("/social/attachments/content?attachment_id=12", "hi");
  const id = "social:12";
  const file_name = `../..\\a:b${"长".repeat(90)}.txt`;
  const uri = await materializeLocalAttachment("t", anAttachment({ id, client_attachment_id: id, file_name }));
  expect(await textAt(uri)).toBe("hi");
  await materializeLocalAttachment("t", anAttachment({ id, client_attachment_id: "social:13", file_name: "" }));
  expect(await storedNames()).toEqual([`social_12-${"长".repeat(46)}.txt`, "social_13-attachment"]);
});

test("the sender sees the original of a compressed image, also in place of the server's copy", async () => {
  const picked = `${files.cache}picked.png`;
  await files.writeText(picked, "the original");
  const upload = { fileName: "photo.jpg", mimeType: "image/jpeg", size: 3, content: "" };
  // A copy that breaks off must not pass for the original.
  platformFaults.next("files.copy", new Error("disk full"));
  await expect(storeLocalAttachmentDraft(aDraft({ uri: picked, upload }))).rejects.toThrow("disk full");
  expect(await storedNames()).toEqual([]);

  await storeLocalAttachmentDraft(aDraft({ uri: picked, upload }));
  await files.writeText(picked, "another picture");
  await storeLocalAttachmentDraft(aDraft({ uri: picked, upload }));
  const serverCopy = anAttachment({ file_name: "photo.jpg", mime_type: "image/jpeg", size: 3 });
  expect(await textAt(getCachedLocalAttachmentURI(serverCopy))).toBe("the original");
  expect(getLocalAttachmentMetadata(serverCopy)).toEqual({ file_name: "photo.png", mime_type: "image/png", size: 12 });

  await deleteLocalAttachments([serverCopy]);
  expect(getCachedLocalAttachmentURI(serverCopy)).toBe("");
  expect(await storedNames()).toEqual([]);
});

test("a voice recording is written from its content, other drafts need a file", async () => {
  const content = toBase64(new TextEncoder().encode("sound"));
  await storeLocalAttachmentDraft(aDraft({ fileName: "v.m4a", mimeType: "audio/mp4", durationMs: 900, content }));
  expect(await textAt(getCachedLocalAttachmentURI(anAttachment({ file_name: "v.m4a" })))).toBe("sound");
  await expect(storeLocalAttachmentDraft(aDraft({ content }))).rejects.toThrow("attachment_draft_without_file");
});

test("a preview is built once and deleted with its attachment", async () => {
  const source = `${files.cache}wide.png`;
  const header = new Uint8Array(24);
  header.set([137, 80, 78, 71]);
  new DataView(header.buffer).setUint32(16, 960);
  new DataView(header.buffer).setUint32(20, 300);
  await files.writeBytes(source, header);
  await expect(materializeLocalImagePreview(`${files.cache}absent.png`, anAttachment())).rejects.toThrow();
  const [one, other] = await Promise.all([1, 2].map(() => materializeLocalImagePreview(source, anAttachment())));
  expect(one).toBe(other);
  expect(getCachedLocalImagePreview("c-7")).toEqual({ uri: `${folder}/c-7.preview.webp`, width: 480, height: 150 });
  await files.writeText(`${folder}/c-7.preview.jpg`, "made by an earlier version");
  await deleteLocalAttachments([anAttachment()]);
  expect(getCachedLocalImagePreview("c-7")).toBeNull();
  expect(await storedNames()).toEqual([]);
});

test("deletion waits for a download, a reset breaks it off and leaves no folder", async () => {
  server.content.set(addressOf("7"), "hello");
  let answer = server.hold();
  const download = materializeLocalAttachment("t", anAttachment());
  const deletion = deleteLocalAttachments([anAttachment()]);
  answer();
  await download;
  await deletion;
  expect(await storedNames()).toEqual([]);

  answer = server.hold();
  const interrupted = expect(materializeLocalAttachment("t", anAttachment())).rejects.toThrow(
    "attachment_download_failed",
  );
  await server.requested(2);
  await resetLocalAttachmentStore();
  answer();
  await interrupted;
  expect(console.warn).toHaveBeenCalledWith(expect.any(String), {
    attachmentId: "7",
    error: "attachment_store_reset_during_download",
  });
  expect(await files.info(folder)).toBeUndefined();
});

test("what can't be deleted when another user comes is deleted at the next start", async () => {
  const open = () => createMediaFolder("left-behind");
  const write = async (partial: string) => {
    await files.writeText(partial, "hello");
    return "a.txt";
  };
  const folder = open();
  const uri = await folder.save({ stem: "a", write, interrupted: "interrupted" });
  platformFaults.next("files.delete", new Error("busy"));
  await expect(folder.clear()).rejects.toThrow("busy");
  expect(await files.info(uri)).toBeDefined();

  const next = open();
  await next.loaded;
  expect([next.find("a.txt"), await files.info(uri)]).toEqual([undefined, undefined]);
});

test("files are offered to other apps where the device has a share sheet", async () => {
  await openLocalAttachment("file:///a", anAttachment());
  expect(shareSheet.shared).toEqual([{ uri: "file:///a", mimeType: "text/plain", title: "note.txt" }]);
  shareSheet.available = false;
  await expect(openLocalAttachment("file:///a", anAttachment())).rejects.toThrow("attachment_open_unavailable");
});
