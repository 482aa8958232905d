/*
 * Runs the import hook on a bare page inside a real router and decides by hand when each upload
 * ends. This makes it possible to check the limit on parallel uploads, an import that outlives its
 * page, and a retry after a failure.
 */
import { act, waitFor } from "@testing-library/react-native";
import { router } from "expo-router";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { feedback } from "@/core/feedback/feedback";
import { changeLanguage } from "@/core/i18n";
import { files } from "@/platform/files";
import { Nothing, openPage } from "@/ui/kit/openPage.testing";
import { useStickerImport } from "./useStickerImport";

beforeAll(() => changeLanguage("en"));

test("pictures go two at a time, also without their page; those that failed go again as the same stickers", async () => {
  const uri = `${files.cache}cat.png`;
  await files.writeText(uri, "cat");
  // Uploads in the order in which they started. Each stays open until the test calls its `end`,
  // with an error to make it fail.
  const sent: { id: string; end: (failure?: Error) => void }[] = [];
  const onImport = ({ id }: PhoneStickerDraft) =>
    new Promise<void>((resolve, reject) => {
      sent.push({ id, end: (failure) => (failure ? reject(failure) : resolve()) });
    });
  // Set again by each render of `Add`, so after leaving the page it holds the last values from
  // before.
  let page!: ReturnType<typeof useStickerImport>;
  function Add() {
    page = useStickerImport({ beingId: "1", onImport, stickers: "/stickers", onClose: () => router.back() });
    return null;
  }
  const app = await openPage("/stickers", { stickers: Nothing, add: Add });
  const goTo = (address: "/add" | "/stickers") => act(async () => router.navigate(address));
  const states = () => page.items.map(({ status }) => status);
  const submit = () => act(async () => void page.submit());
  const toast = () => feedback.getSnapshot().entry?.options.text;

  await goTo("/add");
  const picture = { name: "cat.png", uri, mimeType: "image/png", size: 3 };
  // The same file three times still gives three items, as each gets its own id.
  await act(async () => page.add([picture, picture, picture]));
  await submit();
  await waitFor(() => expect(sent).toHaveLength(2));
  await waitFor(() => expect(states()).toEqual(["processing", "processing", "draft"]));
  // Leaves the page while two uploads are open and the third picture waits.
  await act(async () => router.back());
  await act(async () => sent[0]!.end(new Error("Too large")));
  // A failed upload frees its place too, so the third one starts without the page.
  await waitFor(() => expect(sent).toHaveLength(3));
  // Ends the second and third with success, leaving one failure in three.
  await act(async () => sent.slice(1).forEach(({ end }) => end()));
  await waitFor(() => expect(toast()).toBe("1 sticker couldn't be added"));

  await goTo("/add");
  // The successful pictures are gone; the failed one has waited with its id and reason.
  expect(page.items).toMatchObject([{ id: sent[0]!.id, status: "failed", error: "Too large" }]);
  await submit();
  await waitFor(() => expect(sent).toHaveLength(4));
  expect(sent[3]!.id).toBe(sent[0]!.id);
  await act(async () => sent[3]!.end());
  // Once everything has succeeded, the import closes the page by itself.
  await waitFor(() => expect(app.getPathname()).toBe("/stickers"));
  await goTo("/add");
  // Closing the page cleared the finished import, so a new visit starts empty.
  expect(page.items).toEqual([]);
});
