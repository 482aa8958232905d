import { appState } from "@/platform/appState";
import { systemClock } from "@/platform/clock";

/** Between two steps the screen gets its turn; behind another app the work rests. Fails once it isn't wanted any more. */
export async function compressionOpportunity(signal: AbortSignal): Promise<void> {
  await new Promise<void>((resolve) => systemClock.setTimeout(resolve, 0));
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
