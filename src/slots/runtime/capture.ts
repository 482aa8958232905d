import { viewCapture, type ViewCapture } from "@/platform/viewCapture";

export const canRenderPreview = (): boolean => viewCapture !== undefined;

export function loadViewShot(): ViewCapture {
  if (!viewCapture) throw new Error("UI_PREVIEW_UNAVAILABLE");
  return viewCapture;
}

// This build never takes pictures of the whole screen.
export const canCaptureScreen = (): boolean => false;

export async function captureScreen(): Promise<never> {
  throw new Error("UI_SCREENSHOT_UNAVAILABLE");
}
