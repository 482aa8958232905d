import { nextFrame } from "@/platform/clock";
import { splash } from "@/platform/splash";
import { updates } from "@/platform/updates";
import { brandDrawn } from "./moments";

let released = false;

export function holdNativeSplash(): void {
  splash.hold().catch(() => undefined);
}

/** Two frames late, so that the brand has been drawn beneath when the system's own splash goes. */
export async function hideNativeSplash(): Promise<void> {
  if (released) return;
  released = true;
  await nextFrame();
  // Not after the next frame, which the screens behind the brand may delay.
  brandDrawn.reach();
  await nextFrame();
  await splash.hide().catch(() => undefined);
  if (!updates.isEnabled) return;
  await updates
    .releaseReloadScreen()
    .catch((failure) => console.warn("[OstrelOTA] release-reload-screen-failed", failure));
}
