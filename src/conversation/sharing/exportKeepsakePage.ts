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

/** The picture's size in pixels: as sharp as phones can hold it, however long the page. */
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

/** The app that it was shared with may still be reading it: it goes when the next one is made. */
let lastPicture = "";

/**
 * Makes a picture of a drawn page and shares or saves it. False when it was called off or shared in place of saved, and
 * when nobody can know whether it was shared.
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

/** Puts a picture into the phone's gallery; a device without one offers to share it instead, which gives false. */
async function saveKeepsakeImage(uri: string, title: string): Promise<boolean> {
  if (!gallery) {
    if (!(await shareFile(uri, { mimeType: "image/png", title }))) throw new Error("keepsake_save_unavailable");
    return false;
  }
  if (!(await gallery.mayAdd())) throw new Error("growth.saveImagePermission");
  await gallery.add(uri);
  return true;
}
