import { useCallback, useMemo, useState } from "react";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { t } from "@/core/i18n";
import { createLimit } from "@/core/shared/async";
import { mayBeClear } from "@/core/shared/imageTypes";
import { useOneAtATime } from "@/core/shared/useOneAtATime";
import { randomUUID } from "@/platform/crypto";
import { discardImage, editImage } from "@/platform/images";
import type { ImageDraft } from "@/session/imageEdits";
import { readBeingAvatarBytes, type ImageFileHandle } from "@/ui/pickers";

type StickerImportItem = {
  /** The sticker's id, on every attempt. */
  id: string;
  original: ImageFileHandle;
  cropped?: ImageDraft;
  status: "draft" | "processing" | "success" | "failed";
  /** Why the last attempt failed. */
  error?: string;
};

const twoAtATime = createLimit(2);
const SENT_AS_PICKED = ["image/gif", "image/jpeg", "image/png"];

/** The picture as it goes to the server: what every device can draw goes as it is. */
async function imageOf({ cropped, original }: StickerImportItem): Promise<ImageDraft> {
  if (cropped) return cropped;
  const { uri, mimeType } = original;
  if (SENT_AS_PICKED.includes(mimeType)) return { uri, mimeType, content: await readBeingAvatarBytes(uri) };
  const encoding = { mimeType: mayBeClear(mimeType) ? "image/png" : "image/jpeg", quality: 1 } as const;
  const saved = await editImage(uri, (image) => image.save(encoding));
  try {
    return { uri, mimeType: encoding.mimeType, content: await readBeingAvatarBytes(saved) };
  } finally {
    void discardImage(saved);
  }
}

/** Pictures on their way into a sticker set, each with a state of its own. */
export function useStickerImport(onImport: (draft: PhoneStickerDraft) => Promise<void>) {
  const [items, setItems] = useState<StickerImportItem[]>([]);
  const [progress, setProgress] = useState({ completed: 0, total: 0 });
  const [submitting, run] = useOneAtATime();

  const update = useCallback(
    (id: string, change: Partial<StickerImportItem>) =>
      setItems((now) => now.map((item) => (item.id === id ? { ...item, ...change } : item))),
    [],
  );

  async function upload(item: StickerImportItem): Promise<void> {
    update(item.id, { status: "processing", error: undefined });
    try {
      await onImport({ id: item.id, image: await imageOf(item) });
      update(item.id, { status: "success" });
    } catch (failure) {
      const reason = failure instanceof Error ? failure.message : "";
      update(item.id, { status: "failed", error: reason || t("phone.stickers.addFailed") });
    }
    setProgress(({ completed, total }) => ({ completed: completed + 1, total }));
  }

  async function uploadPending(): Promise<void> {
    if (pending.length === 0) return;
    setProgress({ completed: 0, total: pending.length });
    await Promise.all(pending.map((item) => twoAtATime(() => upload(item))));
  }

  const pending = useMemo(() => items.filter(({ status }) => status === "draft" || status === "failed"), [items]);
  return {
    items,
    pending,
    progress,
    submitting,
    submit: () => run(uploadPending),
    update,
    add: (images: ImageFileHandle[]) =>
      setItems((now) => [
        ...now,
        ...images.map((original) => ({ id: randomUUID(), original, status: "draft" as const })),
      ]),
    remove: (id: string) => setItems((now) => now.filter((item) => item.id !== id)),
  };
}
