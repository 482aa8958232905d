import { act, renderHook, waitFor } from "@testing-library/react-native";
import { draftImage } from "@/conversation/attachments/compressChatImage";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { imagePicker } from "@/platform/imagePicker";
import { pickedImage } from "@/ui/pickers/pickedImage.testing";
import { useImagePreview } from "./useImagePreview";

jest.mock("@/conversation/attachments/compressChatImage", () => ({ draftImage: jest.fn() }));

test("a second picture takes the place of one that is still being prepared", async () => {
  jest.spyOn(console, "info").mockImplementation();
  const prepared: (() => void)[] = [];
  jest
    .mocked(draftImage)
    .mockImplementation(
      ({ uri }) => new Promise((resolve) => prepared.push(() => resolve({ uri } as ChatAttachmentDraft))),
    );
  const choose = jest.spyOn(imagePicker, "choose");
  const options = { conversationKey: "mira", visible: true, disabled: false, onClose: jest.fn(), onSend: jest.fn() };
  const { result } = await renderHook(() => useImagePreview(options));
  const pick = async (name: string) => {
    choose.mockResolvedValueOnce([await pickedImage(name)]);
    await act(async () => result.current.choose("image"));
    await waitFor(() =>
      expect(result.current).toMatchObject({ choosing: false, preview: { uri: expect.stringContaining(name) } }),
    );
  };

  await pick("first.jpg");
  await pick("second.jpg");
  const second = { uri: expect.stringContaining("second.jpg") };
  await act(async () => prepared[0]!());
  expect(result.current.preview).toMatchObject({ ...second, status: "preparing" });
  await act(async () => prepared[1]!());
  expect(result.current.preview).toMatchObject({ ...second, status: "ready", draft: second });
});
