/*
 * Gathers one picture for each page of a skin's gallery and returns them with the state of the
 * plan. Three effects feed one state: the first reads stored pictures, the second prepares a plan
 * whose fingerprints name the pictures that are wanted, and the third loads those pictures page by
 * page. They write through `change`, which drops pages that belong to another owner. The second
 * and third cancel their work through an abort signal as soon as their inputs change, so late
 * results are ignored.
 */
import { useCallback, useEffect, useMemo, useState } from "react";
import { files } from "@/platform/files";
import { skinPreviewGallery, skinPreviewResources, type PreviewViewport } from "@/skins/previews/scenes";
import {
  loadSkinPreview,
  prepareSkinPreview,
  readStoredSkinPreview,
  type SkinPreviewInput,
  type SkinPreviewPlan,
} from "@/skins/previews/skinPreviews";
import { allowCompiles } from "@/skins/workspace/runningCode";
import { canRenderPreview } from "@/slots/runtime";
import { useScreenFocused } from "@/slots/seam";
import type { GalleryPageImage } from "./previewStatus";

/**
 * The owner is kept beside the pages, so that after a switch the old pictures are already ignored
 * in the first render, before any effect has run.
 */
type Images = { owner: string; pages: Record<string, GalleryPageImage> };
/**
 * `input` is compared by identity with the memoized input, which tells whether a plan still
 * belongs to the current skin and environment.
 */
type Plan = { input: SkinPreviewInput; value?: SkinPreviewPlan; error?: string };

/**
 * Fingerprints follow the order of `skinPreviewResources`, which needn't be that of the gallery,
 * so a gallery index must not be used for them.
 */
const place = (pageId: string) => skinPreviewResources.findIndex(({ id }) => id === pageId);

type GalleryInput = {
  /** User, skin, language and scheme: the pictures of another owner are never shown. */
  owner: string;
  accountId: string;
  skinId: string;
  source: string;
  environment: string;
  viewport?: PreviewViewport;
  /**
   * While false, only stored pictures are read: nothing is planned or loaded.
   */
  isUsable: boolean;
  /** True for presets: their pictures are published, not taken on this device. */
  isPreset: boolean;
  /**
   * Index into `skinPreviewGallery`. It must be in range, because the page's id is read without a
   * check.
   */
  currentPage: number;
};

/**
 * The pictures of a skin's pages. The stored ones show at once; then outdated ones are taken again, beginning with the
 * page in view.
 */
export function useGalleryImages(gallery: GalleryInput) {
  const { owner, accountId, skinId, source, environment, viewport, isUsable, isPreset, currentPage } = gallery;
  const isFocused = useScreenFocused();
  const [retries, setRetries] = useState(0);
  const [images, setImages] = useState<Images>({ owner, pages: {} });
  const [plan, setPlan] = useState<Plan>();
  const input = useMemo(
    () => ({ accountId, skinId, source, environment, viewport }),
    [accountId, skinId, source, environment, viewport],
  );
  // Stops the three effects while the screen is out of focus, for presets, and as long as the
  // account or the source is empty.
  const isActive = isFocused && !isPreset && accountId !== "" && source !== "";

  // Changes one page's picture. If `next` returns undefined or the very object it was given, the
  // state object stays the same and nothing renders again.
  const change = useCallback(
    (pageId: string, next: (before: GalleryPageImage | undefined) => GalleryPageImage | undefined) =>
      setImages((current) => {
        const pages = current.owner === owner ? current.pages : {};
        const image = next(pages[pageId]);
        return !image || image === pages[pageId] ? current : { owner, pages: { ...pages, [pageId]: image } };
      }),
    [owner],
  );

  // Shows the stored pictures at once.
  useEffect(() => {
    if (!isActive) return;
    let isCurrent = true;
    const identity = isUsable ? { source, environment, viewport } : undefined;
    const read = async (pageId: string) => {
      const stored = await readStoredSkinPreview(accountId, skinId, pageId, identity, viewport);
      if (!stored) return;
      const uri = await files.displayUri(stored.uri);
      const image = { uri, fingerprint: stored.fingerprint, failed: false };
      // The loading effect may have delivered a picture while this read was running. For a usable
      // skin, that one must not be replaced by the older stored one.
      if (isCurrent) change(pageId, (before) => (isUsable && before?.uri ? before : image));
    };
    // The pages are read independently: if one read fails, that page merely stays without a stored
    // picture.
    for (const { id } of skinPreviewGallery) read(id).catch(() => undefined);
    return () => {
      isCurrent = false;
    };
  }, [isActive, isUsable, accountId, skinId, source, environment, viewport, change]);

  useEffect(() => {
    if (!isActive || !isUsable) return;
    const controller = new AbortController();
    const { signal } = controller;
    prepareSkinPreview(input, signal).then(
      (value) => {
        // If the new plan asks for the same pictures, keeps the old one, so that loading isn't restarted.
        const isSame = (known?: Plan) =>
          known?.input === input && known.value?.fingerprints.join() === value.fingerprints.join();
        if (!signal.aborted) setPlan((known) => (isSame(known) ? known : { input, value }));
      },
      (error: unknown) => {
        if (!signal.aborted) setPlan({ input, error: String(error) });
      },
    );
    return () => controller.abort();
  }, [isActive, isUsable, input, retries]);

  // A plan made for an earlier input counts as none from the first render on, although it stays in
  // the state until the new one arrives.
  const current = plan?.input === input ? plan : undefined;
  const preview = current?.value;
  useEffect(() => {
    if (!isActive || !isUsable || !preview || !canRenderPreview()) return;
    const controller = new AbortController();
    const { signal } = controller;
    // The page in view goes first and the others follow in gallery order, one at a time. With
    // pages a, b, c and `currentPage` 1, the order is b, a, c. Turning to another page aborts this
    // run and starts a new one from there.
    const first = skinPreviewGallery[currentPage]!;
    const load = async () => {
      for (const scene of [first, ...skinPreviewGallery.filter((page) => page !== first)]) {
        if (signal.aborted) return;
        // Clears an earlier failure before the new attempt. A page without an entry stays without
        // one.
        change(scene.id, (before) => (before?.failed ? { ...before, failed: false } : before));
        const fingerprint = preview.fingerprints[place(scene.id)]!;
        try {
          const uri = await files.displayUri(await loadSkinPreview({ preview, scene, signal }));
          if (signal.aborted) return;
          // The browser makes a new address for the same picture each time.
          change(scene.id, (before) =>
            before?.fingerprint === fingerprint && before.uri && !before.failed
              ? before
              : { uri, fingerprint, failed: false },
          );
        } catch {
          // An aborted load isn't a failure of the picture, so the page isn't marked.
          if (signal.aborted) return;
          // The empty texts are only defaults: a picture that was already there stays visible and
          // is marked as failed.
          change(scene.id, (before) => ({ uri: "", fingerprint: "", ...before, failed: true }));
        }
      }
    };
    void load();
    return () => controller.abort();
  }, [isActive, isUsable, preview, currentPage, retries, change]);

  const pages = images.owner === owner ? images.pages : {};
  return {
    pages,
    planError: current?.error,
    planned: preview?.fingerprints[place(skinPreviewGallery[currentPage]!.id)],
    hasPlan: preview !== undefined,
    retry() {
      allowCompiles();
      // Both the planning and the loading effect depend on this count, so loading restarts even if
      // the new plan equals the old one.
      setRetries((count) => count + 1);
    },
    /** Keeps a published picture after it has been drawn. */
    keep: useCallback(
      (pageId: string, uri: string, fingerprint: string) =>
        change(pageId, (before) => (before?.uri === uri ? before : { uri, fingerprint, failed: false })),
      [change],
    ),
  };
}
