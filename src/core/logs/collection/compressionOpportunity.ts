import { appState } from "@/platform/appState";
import { breathe } from "@/platform/clock";

/**
 * Pauses between two steps of work: briefly, so that the screen can redraw, and for as long as the app is in the
 * background. Throws once the signal is aborted.
 */
export async function compressionOpportunity(signal: AbortSignal): Promise<void> {
  await breathe();
  if (!signal.aborted && !appState.isActive()) {
    await new Promise<void>((resolve) => {
      const done = () => {
        stopFollowing();
        signal.removeEventListener("abort", done);
        resolve();
      };
      const stopFollowing = appState.subscribe((active) => active && done());
      signal.addEventListener("abort", done);
    });
  }
  if (signal.aborted) throw new Error("cancelled");
}
