import { strFromU8, unzipSync } from "fflate";
import { startNewSession } from "@/core/sessionGuard";
import type { JsonRecord } from "@/core/shared/json";
import { companionDatabase } from "@/data/database";
import { resetLocalAttachmentStore, storeLocalAttachmentDraft } from "@/data/media/attachments";
import { startContentServer } from "@/data/media/contentServer.testing";
import { sha256 } from "@/platform/crypto";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { shareSheet } from "@/platform/sharing.node";
import { deleteChatExports, exportChatAsZip } from "./exportChat";

let server: Awaited<ReturnType<typeof startContentServer>>;
beforeAll(async () => {
  for (const level of ["info", "warn"] as const) jest.spyOn(console, level).mockImplementation();
  server = await startContentServer();
});
afterAll(() => server.close());
beforeEach(async () => {
  platformFaults.reset();
  Object.assign(shareSheet, { available: true, shared: [] });
  server.content.clear();
  server.requests.length = 0;
  await files.delete(folder);
  await resetLocalAttachmentStore();
  await companionDatabase.write((writer) => writer.reset());
});

const folder = files.join(files.cache, "chat-exports");
const anAttachment = (changes: JsonRecord = {}) => ({
  id: "7",
  file_name: "notes.txt",
  mime_type: "text/plain",
  size: 5,
  content_sha256: "",
  ...changes,
});

function store(messages: Record<string, JsonRecord>, title = "Tea") {
  const created = Object.entries(messages).map(([id, message]) => {
    return { id, being_id: "mira", chat_id: "1", role: "user", text: `text ${id}`, attachments_json: "[]", ...message };
  });
  const chat = { id: "1", being_id: "mira", title, memory_level: "low", last_seen_message_id: 9, created_at: 5 };
  return companionDatabase.write((writer) =>
    writer.applyChanges({ chats: { created: [chat] }, messages: { created } }),
  );
}

/** What the share sheet got: the archive's name, its entries in order, and the manifest. */
async function sharedArchive() {
  expect(shareSheet.shared).toHaveLength(1);
  const [{ uri, title, mimeType }] = shareSheet.shared as [(typeof shareSheet.shared)[0]];
  expect(mimeType).toBe("application/zip");
  const entries = unzipSync(await files.readBytes(uri));
  return { title, entries, names: Object.keys(entries), manifest: JSON.parse(strFromU8(entries["chat.json"]!)) };
}

test("an archive holds every message in order and every file, with the sender's own in place of the server's copy", async () => {
  const photo = new Uint8Array(700_000).map((_, place) => (place * place) >> 5);
  await files.writeBytes(`${files.temporary}photo.png`, photo);
  await storeLocalAttachmentDraft({
    clientAttachmentId: "mine",
    fileName: "What? Where/why.png",
    mimeType: "image/png",
    size: photo.length,
    content: "",
    uri: `${files.temporary}photo.png`,
    upload: { fileName: "small.jpg", mimeType: "image/jpeg", size: 3, content: "abcd" },
  });
  server.content.set("/message-attachments/content?attachment_id=7", "hello");
  const list = [
    anAttachment({ id: "8", client_attachment_id: "mine", file_name: "small.jpg", mime_type: "image/jpeg" }),
    anAttachment({ duration_ms: 0 }),
  ];
  await store({
    10: { role: "assistant" },
    9: { attachments_json: JSON.stringify(list) },
    11: { attachments_json: "" },
  });
  await exportChatAsZip("token", "1");

  const { title, names, entries, manifest } = await sharedArchive();
  expect(title).toBe("Tea-1.zip");
  expect(names).toEqual(["attachments/9/8-What_ Where_why.png", "attachments/9/7-notes.txt", "chat.json"]);
  expect(await sha256(entries[names[0]!]!)).toBe(await sha256(photo));
  expect(strFromU8(entries[names[1]!]!)).toBe("hello");
  expect(strFromU8(entries["chat.json"]!)).toMatch(/^{\n {2}"schema_version": 1,\n {2}"exported_at": "\d{4}-.*Z",/);
  expect(manifest.chat).toMatchObject({ id: "1", title_icon: "", memory_level: "low", last_seen_message_id: 9 });
  expect(manifest.messages.map(({ id }: JsonRecord) => id)).toEqual(["9", "10", "11"]);
  const [{ attachments, attachments_json }, , last] = manifest.messages;
  expect(attachments[0]).toEqual({
    id: "8",
    client_attachment_id: "mine",
    file_name: "What? Where/why.png",
    mime_type: "image/png",
    size: photo.length,
    content_sha256: await sha256(photo),
    archive_path: names[0],
  });
  expect(JSON.parse(attachments_json)[1]).toEqual({
    ...anAttachment({ client_attachment_id: "server-7", content_sha256: await sha256(entries[names[1]!]!) }),
  });
  expect(last).toMatchObject({ attachments_json: "[]", attachments: [] });
});

test("names from outside stay inside the archive and fit the file system", async () => {
  server.content.set("/message-attachments/content?attachment_id=..%2F7", "hello");
  await store(
    { "..": { attachments_json: JSON.stringify([anAttachment({ id: "../7", file_name: " " })]) } },
    "茶/".repeat(90),
  );
  await exportChatAsZip("token", "1");
  const { title, names } = await sharedArchive();
  expect(names).toEqual(["attachments/_/.._7-attachment", "chat.json"]);
  expect(title).toBe(`${"茶_".repeat(25)}-1.zip`);
});

test.each([
  ["{", "export_attachment_manifest_invalid:10"],
  ['{"id":"1"}', "export_attachment_manifest_incomplete:10"],
  [JSON.stringify([anAttachment({ id: " " })]), "export_attachment_manifest_incomplete:10"],
  [JSON.stringify([anAttachment({ size: "5" })]), "export_attachment_manifest_incomplete:10"],
])("the attachment list %s fails the export before any download", async (attachments_json, message) => {
  await store({ 9: { attachments_json: JSON.stringify([anAttachment()]) }, 10: { attachments_json } });
  await expect(exportChatAsZip("token", "1")).rejects.toThrow(message);
  expect([server.requests, shareSheet.shared]).toEqual([[], []]);
});

test("an export that breaks off shares nothing and leaves nothing behind", async () => {
  await store({ 9: { attachments_json: JSON.stringify([anAttachment()]) } });
  await expect(exportChatAsZip("token", "1")).rejects.toThrow("attachment_download_failed");

  server.content.set("/message-attachments/content?attachment_id=7", "hello");
  platformFaults.next("files.write", new Error("disk full"));
  await expect(exportChatAsZip("token", "1")).rejects.toThrow("disk full");

  const exporting = exportChatAsZip("token", "1");
  startNewSession();
  await expect(exporting).rejects.toThrow("session_ended");
  await store({ 9: { attachments_json: "[]" } });
  const exportingTexts = exportChatAsZip("token", "1");
  startNewSession();
  await expect(exportingTexts).rejects.toThrow("session_ended");
  expect([shareSheet.shared, await files.list(folder)]).toEqual([[], []]);
});

test("two taps make one archive, and nothing of it stays behind", async () => {
  await store({ 9: {} });
  await Promise.all([exportChatAsZip("", "1"), exportChatAsZip("", "1")]);
  expect((await sharedArchive()).names).toEqual(["chat.json"]);
  await deleteChatExports();
  expect(await files.list(folder)).toEqual([]);

  await store({ 9: {} });
  shareSheet.available = false;
  await expect(exportChatAsZip("", "1")).rejects.toThrow("export_archive_save_unavailable");
});
