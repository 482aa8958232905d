import { act, renderHook, waitFor } from "@testing-library/react-native";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { files } from "@/platform/files";
import { useStickerImport } from "./useStickerImport";

test("pictures go two at a time; those that failed go again as the same stickers", async () => {
  const uri = `${files.cache}cat.png`;
  await files.writeText(uri, "cat");
  const sent: { id: string; end: (failure?: Error) => void }[] = [];
  const onImport = ({ id }: PhoneStickerDraft) =>
    new Promise<void>((resolve, reject) => {
      sent.push({ id, end: (failure) => (failure ? reject(failure) : resolve()) });
    });
  const { result } = await renderHook(() => useStickerImport(onImport));
  const picture = { name: "cat.png", uri, mimeType: "image/png", size: 3 };
  await act(async () => result.current.add([picture, picture, picture]));
  const states = () => result.current.items.map(({ status }) => status);
  const submit = () => act(async () => void result.current.submit());

  await submit();
  await waitFor(() => expect(sent).toHaveLength(2));
  await waitFor(() => expect(states()).toEqual(["processing", "processing", "draft"]));
  await act(async () => sent[0]!.end(new Error("Too large")));
  await waitFor(() => expect(sent).toHaveLength(3));
  await waitFor(() => expect(result.current.items[0]).toMatchObject({ status: "failed", error: "Too large" }));
  await act(async () => sent.slice(1).forEach(({ end }) => end()));
  await waitFor(() => expect(result.current.submitting).toBe(false));

  await submit();
  await waitFor(() => expect(sent).toHaveLength(4));
  expect(sent[3]!.id).toBe(sent[0]!.id);
  await act(async () => sent[3]!.end());
  await waitFor(() => expect(states()).toEqual(["success", "success", "success"]));
});
