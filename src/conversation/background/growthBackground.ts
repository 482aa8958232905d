import type { ImageSourcePropType } from "react-native";

type GrowthAppearance = { avatarFrameAssetKey: string; backgroundAssetKey: string };
type PackagedImage = { source: ImageSourcePropType; width: number; height: number };

/** What a being wears of the account's growth. */
export function useGrowthAppearance(_beingId?: string): GrowthAppearance | undefined {
  return undefined;
}

/** The packaged background of a growth asset. No pictures for them come with the app. */
export function growthBackground(_key?: string): PackagedImage | undefined {
  return undefined;
}
