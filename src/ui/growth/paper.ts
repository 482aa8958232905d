import type { GrowthAsset } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useClientSettings } from "@/core/settings/clientSettings";
import { getAvailableGrowthAssetKeys, useGrowthStore } from "@/session/account/growth";
import { packagedGrowthAssets } from "./catalog";

const layouts = ["quote", "recap", "album"];

export const isCoverFor = (kind: string) => kind === "recap" || kind === "album";

/** The lowest level that unlocks a page layout for keepsakes. */
export const firstPaperLevel = Math.min(
  ...packagedGrowthAssets.filter(({ kind }) => layouts.includes(kind)).map(({ level }) => level),
);

/** The page layouts and covers that the account can use for keepsakes. */
export function useKeepsakeStyles(): GrowthAsset[] {
  const keys = getAvailableGrowthAssetKeys(useGrowthStore((store) => store.state));
  return useClientSettings(({ values }) => values.growth.assets).filter(
    ({ id, kind, keepsakeKind }) =>
      keys.includes(id) && (layouts.includes(kind) || (kind === "cover" && isCoverFor(keepsakeKind))),
  );
}

/** True if the account has no page layouts for keepsakes; false while that isn't known. */
export function useLacksPaper(): boolean {
  const isKnown = useGrowthStore((store) => store.state !== null);
  const hasSettings = useClientSettings(({ isKnown }) => isKnown);
  return useKeepsakeStyles().length === 0 && isKnown && hasSettings;
}
