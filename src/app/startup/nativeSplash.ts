import { nextFrame } from "@/platform/clock";
import { splash } from "@/platform/splash";
import { updates } from "@/platform/updates";
import { brandDrawn } from "./moments";

let released = false;

export function holdNativeSplash(): void {
  splash.hold().catch(() => undefined);
}

/** Waits two frames, so that the brand has been drawn when the system's own splash screen goes. */
export async function hideNativeSplash(): Promise<void> {
  if (released) return;
  released = true;
  await nextFrame();
  // Doesn't wait for the next frame, because the screens behind the brand may delay it.
  brandDrawn.reach();
  await nextFrame();
  await splash.hide().catch(() => undefined);
  if (!updates.isEnabled) return;
  await updates
    .releaseReloadScreen()
    .catch((failure) => console.warn("[OstrelOTA] release-reload-screen-failed", failure));
}
