import type { BeingIdentity } from "@/data/projections/chats";
import { useGrowthAppearance } from "@/session/growth";
import { defaultChatSurfaceTransparency } from "@/ui/surface";

/** How see-through bubbles are before a being's background. What suits its own quiet picture may be too clear for an earned one. */
export function useBeingSurface(being: BeingIdentity | null | undefined) {
  const isEarned = Boolean(useGrowthAppearance(being?.beingId)?.backgroundAssetKey);
  const chosen = being?.chatBackgroundSurfaceTransparency ?? defaultChatSurfaceTransparency;
  return {
    enabled: isEarned || Boolean(being?.chatBackgroundRef),
    transparency: isEarned ? Math.min(chosen, defaultChatSurfaceTransparency) : chosen,
  };
}
