import { create } from "zustand";
import type { SocialConversation, SocialMessage } from "@/core/rpc/gen/companion/v1/social_pb";
import type { ArrivalNotice } from "@/data/sync/arrivals";
import { systemClock, type Timer } from "@/platform/clock";

const LIFETIME_MS = 6_000;

type HeldBanner =
  | { from: "being"; notice: ArrivalNotice }
  | { from: "person"; message: SocialMessage; conversation: SocialConversation };

/** The one banner of the app: whoever wrote last takes the place of any other. */
export const useHeldBanner = create<{ banner: HeldBanner | null; isCovered: boolean }>()(() => ({
  banner: null,
  isCovered: false,
}));

let timer: Timer | undefined;

/** The banner, if it is of this kind and can be seen and tapped: under a sheet it waits. */
export const useBannerOf = <From extends HeldBanner["from"]>(from: From) =>
  useHeldBanner(({ banner, isCovered }) =>
    !isCovered && banner?.from === from ? (banner as Extract<HeldBanner, { from: From }>) : null,
  );

export function holdBanner(banner: HeldBanner): void {
  useHeldBanner.setState({ banner });
  letItEnd();
}

/** Its time begins when the sheet goes. */
export function coverBanner(isCovered: boolean): void {
  useHeldBanner.setState({ isCovered });
  letItEnd();
}

function letItEnd(): void {
  systemClock.clearTimeout(timer);
  if (!useHeldBanner.getState().isCovered)
    timer = systemClock.setTimeout(() => useHeldBanner.setState({ banner: null }), LIFETIME_MS);
}

/** Leaves a banner of the other kind alone. False when there was none to drop. */
export function dropBanner(from: HeldBanner["from"]): boolean {
  if (useHeldBanner.getState().banner?.from !== from) return false;
  systemClock.clearTimeout(timer);
  useHeldBanner.setState({ banner: null });
  return true;
}
