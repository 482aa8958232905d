import { create } from "zustand";
import type { SocialConversation, SocialMessage } from "@/core/rpc/gen/companion/v1/social_pb";
import type { ArrivalNotice } from "@/data/sync/arrivals";
import { systemClock, type Timer } from "@/platform/clock";

const LIFETIME_MS = 6_000;

type HeldBanner =
  | { from: "being"; notice: ArrivalNotice }
  | { from: "person"; message: SocialMessage; conversation: SocialConversation };

/** The app shows one banner at a time: a new one replaces the current one, whether a being or a person wrote. */
export const useHeldBanner = create<{ banner: HeldBanner | null; isCovered: boolean }>()(() => ({
  banner: null,
  isCovered: false,
}));

let timer: Timer | undefined;

/**
 * The banner, if it is of this kind. Null while a sheet covers the pages, since the banner couldn't be seen or tapped.
 */
export const useBannerOf = <From extends HeldBanner["from"]>(from: From) =>
  useHeldBanner(({ banner, isCovered }) =>
    !isCovered && banner?.from === from ? (banner as Extract<HeldBanner, { from: From }>) : null,
  );

export function holdBanner(banner: HeldBanner): void {
  useHeldBanner.setState({ banner });
  letItEnd();
}

/** While a sheet covers the banner, its lifetime doesn't run. It starts again when the sheet closes. */
export function coverBanner(isCovered: boolean): void {
  useHeldBanner.setState({ isCovered });
  letItEnd();
}

function letItEnd(): void {
  systemClock.clearTimeout(timer);
  if (!useHeldBanner.getState().isCovered)
    timer = systemClock.setTimeout(() => useHeldBanner.setState({ banner: null }), LIFETIME_MS);
}

/** Removes the banner if it is of this kind. Returns false when there was none to remove. */
export function dropBanner(from: HeldBanner["from"]): boolean {
  if (useHeldBanner.getState().banner?.from !== from) return false;
  systemClock.clearTimeout(timer);
  useHeldBanner.setState({ banner: null });
  return true;
}
