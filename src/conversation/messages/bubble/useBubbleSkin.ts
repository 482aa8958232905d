import { useGrowthAppearance } from "@/session/account/growth";
import { useAppStore } from "@/session/store";

/** The bubbles of a being's conversations: what it wears of the account's growth, else the user's own choice. */
export function useBubbleSkin(beingId: string | undefined): string {
  const chosen = useAppStore(({ me }) => me?.chatBubbleSkin ?? "");
  return useGrowthAppearance(beingId)?.bubbleAssetKey || chosen;
}
