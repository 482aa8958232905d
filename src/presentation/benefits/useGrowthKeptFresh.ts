import { useEffect } from "react";
import { useGrowthStore } from "@/session/growth";
import { useWalletChanges } from "@/session/wallet";
import { useAppActive } from "../page";
import { useScreenFocused } from "../seam/screenFocus";

/** Asks for the account's growth whenever the screen or the app comes to the front, and when the wallet has changed. */
export function useGrowthKeptFresh(): void {
  const userId = useGrowthStore((store) => store.userId);
  const isInFront = [useScreenFocused(), useAppActive()].every(Boolean);
  const changes = useWalletChanges();
  useEffect(() => {
    if (isInFront) void useGrowthStore.getState().refresh();
  }, [isInFront, userId, changes]);
}
