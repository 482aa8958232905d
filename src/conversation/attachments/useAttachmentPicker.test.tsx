import { act, renderHook } from "@testing-library/react-native";
import { feedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { startNewSession } from "@/core/sessionGuard";
import { documentPicker } from "@/platform/documentPicker";
import { files } from "@/platform/files";
import { imagePicker } from "@/platform/imagePicker";
import { pickedImage } from "@/ui/pickers/pickedImage.testing";
import { useAttachmentPicker, type AttachmentSource } from "./useAttachmentPicker";

async function select(source: AttachmentSource, imageCount?: number) {
  const onSelected = jest.fn();
  const { result } = await renderHook(() => useAttachmentPicker(false, onSelected, imageCount));
  // The second tap comes before the picker covers the menu.
  await act(() => Promise.all([result.current.selectAttachment(source), result.current.selectAttachment(source)]));
  expect(result.current.selecting).toBe(false);
  return { drafts: onSelected.mock.calls[0]?.[0], toast: feedback.getSnapshot().entry?.options.text };
}

beforeEach(() => {
  jest.restoreAllMocks();
  jest.spyOn(console, "info").mockImplementation();
  feedback.clear();
});

test("the library is asked for as many images as there are places left, and for none when all are taken", async () => {
  const choose = jest.spyOn(imagePicker, "choose").mockResolvedValue([await pickedImage("a"), await pickedImage("b")]);
  const { drafts, toast } = await select("image", 1);
  expect(choose).toHaveBeenCalledWith(2);
  expect(drafts).toMatchObject([{ fileName: "a" }, { fileName: "b" }]);
  expect(toast).toBeUndefined();

  expect(await select("image", 3)).toEqual({
    drafts: undefined,
    toast: `${t("chat.uploadFailed")}\n${t("chat.imageUploadCountLimit", { max: 3 })}`,
  });
  expect(choose).toHaveBeenCalledTimes(1);
});

test("a refused camera, a file that is too large, one of another type and a cancelled picker", async () => {
  jest.spyOn(imagePicker, "requestCamera").mockResolvedValue(false);
  expect((await select("camera", 0)).toast).toBe(
    `${t("chat.cameraPermissionTitle")}\n${t("chat.cameraPermissionDenied")}`,
  );

  feedback.clear();
  const uri = `${files.cache}book.pdf`;
  await files.writeBytes(uri, new Uint8Array(6 * 1024 * 1024));
  const choose = jest.spyOn(documentPicker, "choose").mockResolvedValue([{ uri, name: "book.pdf" }]);
  // The message already has the maximum number of images, which doesn't matter for a file.
  expect((await select("file", 3)).toast).toBe(t("chat.fileUploadTooLarge", { maxMB: 5 }));

  feedback.clear();
  choose.mockResolvedValue([{ uri: "file:///nowhere", name: "photo.png", mimeType: "image/png" }]);
  expect((await select("file")).toast).toBe(t("chat.uploadTypeUnsupported"));

  feedback.clear();
  choose.mockResolvedValue(null);
  expect(await select("file")).toEqual({ drafts: undefined, toast: undefined });

  choose.mockImplementation(async () => {
    startNewSession();
    throw new Error("the session ended behind the picker");
  });
  expect((await select("file")).toast).toBeUndefined();
});
