/*
 * Runs the image picker hook against a mocked system picker, to check what reaches the surface
 * that asked and what is held back. `aPicker` mounts the hook with recording callbacks; the tests
 * then hide, show or remount it while a pick is pending. Mounting a visible hook already starts a
 * search for a left-over image, which ends in one `onPickerSettled` call of its own.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { imagePicker, type PickedAsset } from "@/platform/imagePicker";
import { pickedImage } from "./pickedImage.testing";
import { useRecoverableImagePicker, type ImagePickerOptions } from "./useRecoverableImagePicker";

async function aPicker(options: Partial<ImagePickerOptions> = {}) {
  const calls = { onPicked: jest.fn(), onError: jest.fn(), onPickerSettled: jest.fn(), onBeforeChoose: jest.fn() };
  // Later spreads win, so a test can replace any default, callbacks included. The cast is needed
  // because `Partial` loosens the pairing of `multiple` with its form of `onPicked`.
  const props = { place: "here", visible: true, ...calls, ...options } as ImagePickerOptions;
  const hook = await renderHook((current: ImagePickerOptions) => useRecoverableImagePicker(current), {
    initialProps: props,
  });
  // `choose` is read once and stays usable after `show`, because the hook rebuilds it only when
  // `place` changes.
  return { ...calls, choose: hook.result.current, show: (visible: boolean) => hook.rerender({ ...props, visible }) };
}

beforeEach(() => {
  // Restoring must come before the console is silenced, or it would undo that spy as well.
  jest.restoreAllMocks();
  jest.spyOn(console, "info").mockImplementation();
});

test("an image picked before the system ended the app arrives when its own surface shows again, and nowhere else", async () => {
  jest.spyOn(imagePicker, "pending").mockResolvedValue([await pickedImage("kept.jpg")]);
  // The app ends behind this picker.
  jest.spyOn(imagePicker, "choose").mockReturnValue(new Promise(() => {}));
  void (await aPicker()).choose();
  // The hook stores the place before it opens the picker, so once the picker has been called the
  // place is known to be stored.
  await waitFor(() => expect(imagePicker.choose).toHaveBeenCalled());

  const other = await aPicker({ place: "elsewhere" });
  // Settling here must leave the stored place alone, since it names "here" and not "elsewhere";
  // otherwise the last picker would find nothing.
  await waitFor(() => expect(other.onPickerSettled).toHaveBeenCalled());
  expect(other.onPicked).not.toHaveBeenCalled();
  const picker = await aPicker({ visible: false });
  expect(picker.onPicked).not.toHaveBeenCalled();
  await picker.show(true);
  await waitFor(() => expect(picker.onPickerSettled).toHaveBeenCalledTimes(1));
  expect(picker.onPicked).toHaveBeenCalledWith(expect.objectContaining({ name: "kept.jpg" }));
});

test("one picker at a time, and nothing reaches a surface that was hidden meanwhile", async () => {
  let pick: (assets: PickedAsset[]) => void = () => {};
  const open = jest.spyOn(imagePicker, "choose").mockImplementation(() => new Promise((resolve) => (pick = resolve)));
  const picker = await aPicker();
  // Waits for the search on mounting to end, so that the second call counted below can only come
  // from the choice.
  await waitFor(() => expect(picker.onPickerSettled).toHaveBeenCalledTimes(1));
  const choosing = picker.choose();
  // Returns at once, because the first call marks the hook as busy before it awaits anything.
  await picker.choose();
  await waitFor(() => expect(open).toHaveBeenCalledTimes(1));
  expect(picker.onBeforeChoose).toHaveBeenCalledTimes(1);

  await picker.show(false);
  const late = await pickedImage("late.jpg");
  await act(async () => {
    pick([late]);
    await choosing;
  });
  expect(picker.onPicked).not.toHaveBeenCalled();
  expect(picker.onError).not.toHaveBeenCalled();
  // Settling is reported even though the image was withheld.
  expect(picker.onPickerSettled).toHaveBeenCalledTimes(2);
});

test("several images come as a list, one photo too, and a failure is told", async () => {
  jest.spyOn(imagePicker, "takePhoto").mockResolvedValue([await pickedImage("photo.jpg")]);
  const picker = await aPicker({ multiple: true });
  await act(() => picker.choose("camera"));
  // A camera gives a single image, but with `multiple` the callback still receives an array.
  expect(picker.onPicked).toHaveBeenCalledWith([expect.objectContaining({ name: "photo.jpg" })]);

  jest.spyOn(imagePicker, "requestCamera").mockResolvedValue(false);
  await act(() => picker.choose("camera"));
  expect(picker.onError).toHaveBeenCalledWith(new Error("camera_permission_denied"));
});
