import { useGrowthAppearance } from "@/session/account/growth";
import { useAppStore } from "@/session/store";

/** The bubble skin for a being's conversations: the one that the being wears, or else the user's own choice. */
export function useBubbleSkin(beingId: string | undefined): string {
  const chosen = useAppStore(({ me }) => me?.chatBubbleSkin ?? "");
  return useGrowthAppearance(beingId)?.bubbleAssetKey || chosen;
}
