import type { Href } from "expo-router";
import { useEffect, useMemo } from "react";
import { create } from "zustand";
import type { PhoneStickerDraft } from "@/conversation/stickers/stickerOperations";
import { t } from "@/core/i18n";
import { currentSession, keptForSession } from "@/core/sessionGuard";
import { createLimit } from "@/core/shared/async";
import { mayBeClear } from "@/core/shared/imageTypes";
import { randomUUID } from "@/platform/crypto";
import { discardImage, editImage } from "@/platform/images";
import type { ImageDraft } from "@/session/account/imageEdits";
import { useJob } from "@/ui/page";
import { createJob } from "@/ui/page/job";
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

/** The picture in the form in which it is uploaded. Formats that every device can draw are sent unchanged. */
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

const nothing = { items: [] as StickerImportItem[], completed: 0, total: 0 };
const createImport = () => ({ uploading: createJob(), use: create(() => nothing) });
const importsOfSession = keptForSession(() => new Map<string, ReturnType<typeof createImport>>());

/**
 * The running import of a being's stickers, or of the user's own. It is kept outside the page, because it continues
 * when the user leaves.
 */
function importInto(beingId: string) {
  const imports = importsOfSession();
  const known = imports.get(beingId) ?? createImport();
  imports.set(beingId, known);
  return known;
}

type StickerImport = {
  /** The being whose stickers these are; "" for the user's own. */
  beingId: string;
  /** Uploads one picture. Rejects with the text to show beside that picture. */
  onImport: (draft: PhoneStickerDraft) => Promise<void>;
  /** The page that lists the stickers. */
  stickers: Href;
  /** Closes the page, after all pictures have become stickers. */
  onClose: () => void;
};

/** Imports pictures as stickers. Each picture has its own status. */
export function useStickerImport({ beingId, onImport, stickers, onClose }: StickerImport) {
  const { uploading, use } = importInto(beingId);
  const { items, completed, total } = use();
  const job = useJob(uploading);
  const pending = useMemo(() => items.filter(({ status }) => status === "draft" || status === "failed"), [items]);

  // Pictures that weren't being uploaded are dropped when the page closes.
  useEffect(
    () => () => {
      if (!uploading.use.getState().isRunning) use.setState(nothing);
    },
    [uploading, use],
  );

  const change = (next: (items: StickerImportItem[]) => StickerImportItem[]) =>
    use.setState((now) => ({ items: next(now.items) }));
  const update = (id: string, part: Partial<StickerImportItem>) =>
    change((now) => now.map((item) => (item.id === id ? { ...item, ...part } : item)));

  async function upload(item: StickerImportItem): Promise<void> {
    update(item.id, { status: "processing", error: undefined });
    try {
      await onImport({ id: item.id, image: await imageOf(item) });
      update(item.id, { status: "success" });
    } catch (failure) {
      const reason = failure instanceof Error ? failure.message : "";
      update(item.id, { status: "failed", error: reason || t("phone.stickers.addFailed") });
    }
    use.setState((now) => ({ completed: now.completed + 1 }));
  }

  async function uploadPending(): Promise<Href> {
    const session = currentSession();
    use.setState({ completed: 0, total: pending.length });
    // After a sign-out the remaining pictures must not be uploaded to the next user's stickers.
    await Promise.all(pending.map((item) => twoAtATime(async () => session.holds() && upload(item))));
    const failed = use.getState().items.filter(({ status }) => status === "failed");
    if (failed.length > 0) {
      change(() => failed);
      throw new Error(t("phone.stickerImport.someFailed", { count: failed.length }));
    }
    if (uploading.pages.size === 0) use.setState(nothing);
    return stickers;
  }

  return {
    items,
    pending,
    progress: { completed, total },
    submitting: job.isRunning,
    submit: () =>
      job.start({
        run: uploadPending,
        explain: (failure) => (failure as Error).message,
        done: () => t("phone.stickerImport.added", { count: pending.length }),
        open: onClose,
      }),
    update,
    add: (images: ImageFileHandle[]) =>
      change((now) => [
        ...now,
        ...images.map((original) => ({ id: randomUUID(), original, status: "draft" as const })),
      ]),
    remove: (id: string) => change((now) => now.filter((item) => item.id !== id)),
  };
}
