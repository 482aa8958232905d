import type { RefObject } from "react";
import type { HostInstance } from "react-native";
import { nextFrame } from "@/platform/clock";
import { gallery } from "@/platform/gallery";
import { shareFile, tellsWhenShared } from "@/platform/sharing";
import { viewCapture } from "@/platform/viewCapture";
import { MOST_PIXELS } from "@/ui/media/placement";

export type ExportAction = "share" | "save";

export const MAX_HEIGHT = 32_000;
const MAX_WIDTH = 1080;

export const keepsakeExportSupported = (): boolean => viewCapture !== undefined;

/** The picture's size in pixels: as large as phones can handle for a page of this shape. */
export function exportSize({ width, height }: { width: number; height: number }): { width: number; height: number } {
  const ratio = height / width;
  const fitting = Math.floor(Math.min(MAX_WIDTH, Math.sqrt(MOST_PIXELS / ratio), MAX_HEIGHT / ratio));
  const pixels = Math.max(1, fitting);
  return { width: pixels, height: Math.ceil(pixels * ratio) };
}

const measure = (view: HostInstance) =>
  new Promise<{ width: number; height: number }>((resolve) =>
    view.measure((_x, _y, width, height) => resolve({ width, height })),
  );

/**
 * The last exported picture. It is only deleted before the next export, because the app that received it may still be
 * reading it.
 */
let lastPicture = "";

/**
 * Makes a picture of a drawn page and shares or saves it. Returns false if the export was cancelled, if the picture was
 * shared instead of saved, or if the device doesn't report whether it was shared.
 */
export async function exportKeepsakePage(
  page: RefObject<HostInstance | null>,
  title: string,
  action: ExportAction = "share",
  signal?: AbortSignal,
): Promise<boolean> {
  if (!viewCapture || !page.current) throw new Error("keepsake_export_unavailable");
  // The newest layout has to be on the screen.
  await nextFrame();
  await nextFrame();
  if (signal?.aborted || !page.current) return false;
  const size = await measure(page.current);
  if (signal?.aborted) return false;
  if (!(size.width > 0 && size.height > 0)) throw new Error("keepsake_export_unavailable");
  if (lastPicture) viewCapture.releaseCapture(lastPicture);
  lastPicture = "";
  const uri = await viewCapture.captureRef(page, { format: "png", result: "tmpfile", ...exportSize(size) });
  lastPicture = uri;
  if (signal?.aborted) return false;
  if (action === "save") return saveKeepsakeImage(uri, title);
  if (!(await shareFile(uri, { mimeType: "image/png", title }))) throw new Error("keepsake_share_unavailable");
  return tellsWhenShared;
}

/** Saves a picture to the device's gallery. On a device without one, shares the picture instead and returns false. */
async function saveKeepsakeImage(uri: string, title: string): Promise<boolean> {
  if (!gallery) {
    if (!(await shareFile(uri, { mimeType: "image/png", title }))) throw new Error("keepsake_save_unavailable");
    return false;
  }
  if (!(await gallery.mayAdd())) throw new Error("growth.saveImagePermission");
  await gallery.add(uri);
  return true;
}
