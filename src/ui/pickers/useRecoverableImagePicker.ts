import { useCallback, useEffect, useLayoutEffect, useRef } from "react";
import { keyValue } from "@/platform/keyValue";
import {
  pickImageFile,
  pickImageFiles,
  recoverPickedImageFiles,
  takePhotoFile,
  type ImageFileHandle,
} from "./imageFiles";

/**
 * Stores the `place` for which an image is being picked, because Android may end the app behind the system's picker.
 */
const PLACE_KEY = "ostrel_image_pick_place";

/** Whether a picture that was being chosen before a restart belongs here. */
export const isLeftOverPick = async (place: string) => (await keyValue.get(PLACE_KEY).catch(() => null)) === place;

type ImageSource = "library" | "files" | "camera";

type PickerOptions = {
  /** Names where the picture will be used. If it arrives only after a restart, it must not turn up anywhere else. */
  place: string;
  /** Only what is picked while the caller's surface is shown reaches it. */
  visible: boolean;
  onError: (failure: unknown) => void;
  /** Awaited before the system's picker opens: the system may end the app behind it. */
  onBeforeChoose?: () => unknown;
  /** Called when a choice is over, or the search for an image that was picked before a restart. */
  onPickerSettled?: () => void;
};

export type ImagePickerOptions = PickerOptions &
  (
    | { multiple?: false; onPicked: (image: ImageFileHandle) => unknown }
    | { multiple: true; onPicked: (images: ImageFileHandle[]) => unknown }
  );

async function pickFrom(source: ImageSource, multiple = false): Promise<ImageFileHandle[]> {
  if (source === "files") return pickImageFiles(multiple ? 0 : 1, "files");
  if (source === "library" && multiple) return pickImageFiles();
  const image = await (source === "camera" ? takePhotoFile() : pickImageFile());
  return image ? [image] : [];
}

async function deliver(images: ImageFileHandle[], { multiple, onPicked }: ImagePickerOptions): Promise<void> {
  const [first] = images;
  if (!first) return;
  await (multiple ? onPicked(images) : onPicked(first));
}

/**
 * Opens the system's image pickers, one at a time. Where the system ended the app behind its picker, the caller reopens
 * the surface that it noted in `onBeforeChoose`, and the image that was chosen arrives there after all.
 */
export function useRecoverableImagePicker(options: ImagePickerOptions): (source?: ImageSource) => Promise<void> {
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
    // A closed screen counts as a hidden one.
    return () => {
      latest.current = { ...options, visible: false };
    };
  });
  const busy = useRef(false);
  const choices = useRef(0);

  const finish = useCallback(async (picking: () => Promise<ImageFileHandle[]>, isWanted: () => boolean) => {
    try {
      const images = await picking();
      if (isWanted()) await deliver(images, latest.current);
    } catch (failure) {
      if (isWanted()) latest.current.onError(failure);
    }
  }, []);

  const { visible, place } = options;
  const settle = useCallback(async () => {
    latest.current.onPickerSettled?.();
    if (await isLeftOverPick(place)) await keyValue.remove(PLACE_KEY).catch(() => undefined);
  }, [place]);
  useEffect(() => {
    if (!visible) return;
    let shown = true;
    const choicesBefore = choices.current;
    const recover = async () => ((await isLeftOverPick(place)) ? recoverPickedImageFiles() : []);
    void finish(recover, () => shown).then(() => {
      // If the user has started another choice meanwhile, that one calls `settle` itself.
      if (choices.current === choicesBefore) void settle();
    });
    return () => {
      shown = false;
    };
  }, [visible, place, finish, settle]);

  return useCallback(
    async (source = "library") => {
      if (busy.current) return;
      busy.current = true;
      choices.current++;
      const picking = async () => {
        await latest.current.onBeforeChoose?.();
        await keyValue.set(PLACE_KEY, place).catch(() => undefined);
        return pickFrom(source, latest.current.multiple);
      };
      await finish(picking, () => latest.current.visible);
      busy.current = false;
      void settle();
    },
    [place, finish, settle],
  );
}
