/*
 * Checks how leases on skin images share, cancel and repeat downloads from a local server, and how
 * image files on the device live as long as they have owners. A lease's promise gives the image's
 * addresses, and releasing the lease early rejects it. Before each test the account's store is
 * reset and the server forgets its images and requests, so the request counts start from zero.
 */
import { sha256 } from "@/platform/crypto";
import { files } from "@/platform/files";
import { startContentServer } from "./contentServer.testing";
import { releaseBlob, retainBlob, storeBlob } from "./imageBlobs";
import { acquireSkinMedia, resetSkinMediaStore, type SkinMediaRef } from "./skinMedia";

const bytesOf = (text: string) => new TextEncoder().encode(text);
const accountId = "3";
/**
 * The spaces around the default token are deliberate: the server must see "Bearer token" without
 * them.
 */
const lease = (media: SkinMediaRef, account = accountId, accessToken = " token ") =>
  acquireSkinMedia({ accountId: account, accessToken, media });

let server: Awaited<ReturnType<typeof startContentServer>>;
beforeAll(async () => (server = await startContentServer()));
afterAll(() => server.close());
beforeEach(async () => {
  await resetSkinMediaStore(accountId);
  server.requests.length = 0;
  server.content.clear();
});

/** An image that the server has; it may hold something else than its name promises. */
async function publish(name: string, content = name): Promise<SkinMediaRef> {
  // The digest is that of the name, so content that differs from the name fails the hash check.
  // The address depends on the name alone, so publishing a name again replaces what the server
  // answers there.
  const contentSha256 = await sha256(bytesOf(name));
  server.content.set(`/message-attachments/content?attachment_id=${name}&version=${contentSha256}`, content);
  return { mediaRef: name, contentSha256, width: 1, height: 1 };
}

test("an image is fetched once for all who show it, and then from the device", async () => {
  const moon = await publish("moon");
  const release = server.hold();
  const [first, second] = [lease(moon), lease(moon)];
  await server.requested();
  // Gives up one of two leases while the answer is held. Only this lease is rejected; the download
  // goes on for the other.
  first.release();
  release();
  await expect(first.promise).rejects.toThrow("skin_media_cancelled");
  const { uri, thumbnailURI } = await second.promise;
  expect(await files.readText(uri)).toBe("moon");
  expect(await files.info(thumbnailURI)).toBeDefined();
  second.release();
  // The app applies the skin at the start, when it has no access token yet.
  expect((await lease(moon, accountId, "").promise).uri).toBe(uri);
  expect(server.requests.map(({ authorization }) => authorization)).toEqual(["Bearer token"]);

  await second.invalidate();
  await lease(moon).promise;
  expect(server.requests).toHaveLength(2);
});

test("two images load at a time; one that nobody waits for any more is never asked for", async () => {
  const images = await Promise.all(["a", "b", "c", "d"].map((name) => publish(name)));
  const release = server.hold();
  const leases = images.map((image) => lease(image));
  await server.requested(2);
  // "a" and "b" have been asked for and "c" still waits for its turn, so giving it up leaves three
  // requests: "a", "b" and "d".
  leases[2]!.release();
  release();
  const outcomes = await Promise.allSettled(leases.map(({ promise }) => promise));
  expect(outcomes.map(({ status }) => status)).toEqual(["fulfilled", "fulfilled", "rejected", "fulfilled"]);
  expect(server.requests).toHaveLength(3);
});

test("what is damaged, lost or nobody's leaves nothing behind, and is asked for again", async () => {
  const forged = await publish("sun", "not the sun");
  await expect(lease(forged).promise).rejects.toThrow("skin_media_hash_mismatch");
  // Serves the right content under the same address and digest, so `forged` is now a valid
  // reference and its next lease succeeds.
  await publish("sun");
  expect(await files.readText((await lease(forged).promise).uri)).toBe("sun");
  const gone = { ...forged, mediaRef: "gone", contentSha256: "0".repeat(64) };
  await expect(lease(gone).promise).rejects.toThrow("skin_media_download_failed");
  // Here the account is empty, which fails although the image was just fetched. In the next line
  // only the token is empty, which matters because that image isn't on the device.
  await expect(lease(forged, "").promise).rejects.toThrow("skin_media_identity_missing");
  await expect(lease(gone, accountId, "").promise).rejects.toThrow("skin_media_identity_missing");
  await expect(lease({ ...forged, contentSha256: "../x" }).promise).rejects.toThrow("skin_image_identity_invalid");
});

test("an account's images go with it, and not under a running download", async () => {
  const star = await publish("star");
  const { uri } = await lease(star).promise;
  const comet = await publish("comet");
  const release = server.hold();
  const running = lease(comet);
  await server.requested(2);
  const reset = resetSkinMediaStore(accountId);
  const later = lease(star);
  release();
  await expect(running.promise).rejects.toThrow("skin_media_cancelled");
  await reset;
  // The file's path is built from digests, so the same image gets the same address again. Only the
  // second request for "star" shows that the reset had removed it.
  expect((await later.promise).uri).toBe(uri);
  expect(server.requests.filter(({ address }) => address.includes("star"))).toHaveLength(2);
});

test("an image stays until its last owner lets go, however many change at once", async () => {
  const [scope, hash] = await Promise.all(["scope", "image"].map((text) => sha256(bytesOf(text))));
  const ref = { scope: scope!, hash: hash! };
  const owners = ["a", "b", "c", "d"];
  // Each call reads the list of owners and writes it back with one more. If they didn't run one
  // after another, they would overwrite each other's entries and the image could be deleted too
  // early.
  await Promise.all(owners.map((owner) => retainBlob(ref, owner)));
  const uri = await storeBlob(ref, bytesOf("image"));
  await Promise.all(owners.slice(1).map((owner) => releaseBlob(ref, owner)));
  expect(await files.readText(uri)).toBe("image");
  await releaseBlob(ref, "a");
  // The last release deletes the image, its thumbnail and the list of owners, so the scope's
  // folder is empty.
  expect(await files.list(uri.slice(0, uri.lastIndexOf("/")))).toEqual([]);
});
