import { useEffect } from "react";
import { appState } from "@/platform/appState";
import { askServer } from "@/session/server/askServer";
import { useAppStore } from "@/session/store";

const DEADLINE_MS = 15_000;

/** Silently claims all rewards that the server holds for the user: at once, and at each return to the foreground. */
export function useActivityRewards({ enabled, userId }: { enabled: boolean; userId: string }): void {
  useEffect(() => {
    if (!enabled || !userId) return;
    let isOver = false;
    let isRunning = false;
    let isOwed = false;
    const holds = () => {
      const session = useAppStore.getState();
      return !isOver && session.authPhase === "authenticated" && session.userId === userId;
    };

    async function claimAll(): Promise<void> {
      isOwed = true;
      if (isRunning) return;
      isRunning = true;
      while (isOwed && holds()) {
        isOwed = false;
        const info = await askServer((client) => client.getActivityInfo({}), DEADLINE_MS);
        if (info.kind !== "answered" || !holds()) continue;
        const claimable = info.data.activities.filter(({ status }) => status === "CLAIMABLE");
        const ids = new Set(claimable.map(({ activity }) => activity?.activityId ?? ""));
        ids.delete("");
        // What fails stays claimable, and is claimed another time.
        await Promise.all(
          [...ids].map((activityId) => askServer((client) => client.claimActivityReward({ activityId }), DEADLINE_MS)),
        );
      }
      isRunning = false;
    }

    void claimAll();
    let wasActive = appState.isActive();
    const stopFollowing = appState.subscribe((isActive) => {
      if (isActive && !wasActive) void claimAll();
      wasActive = isActive;
    });
    return () => {
      isOver = true;
      stopFollowing();
    };
  }, [enabled, userId]);
}
