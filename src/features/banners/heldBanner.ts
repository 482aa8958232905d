import { create } from "zustand";
import type { SocialConversation, SocialMessage } from "@/core/rpc/gen/companion/v1/social_pb";
import type { ArrivalNotice } from "@/data/sync/arrivals";
import { systemClock, type Timer } from "@/platform/clock";

const LIFETIME_MS = 6_000;

type HeldBanner =
  | { from: "being"; notice: ArrivalNotice }
  | { from: "person"; message: SocialMessage; conversation: SocialConversation };

/** The one banner of the app: whoever wrote last takes the place of any other. */
export const useHeldBanner = create<{ banner: HeldBanner | null }>()(() => ({ banner: null }));

let timer: Timer | undefined;
let isCovered = false;

export function holdBanner(banner: HeldBanner): void {
  useHeldBanner.setState({ banner });
  letItEnd();
}

/** Under a sheet nobody sees it: its time begins when the sheet goes. */
export function coverBanner(covered: boolean): void {
  isCovered = covered;
  letItEnd();
}

function letItEnd(): void {
  systemClock.clearTimeout(timer);
  if (!isCovered) timer = systemClock.setTimeout(() => useHeldBanner.setState({ banner: null }), LIFETIME_MS);
}

/** Leaves a banner of the other kind alone. False when there was none to drop. */
export function dropBanner(from: HeldBanner["from"]): boolean {
  if (useHeldBanner.getState().banner?.from !== from) return false;
  systemClock.clearTimeout(timer);
  useHeldBanner.setState({ banner: null });
  return true;
}
