import { create, type MessageInitShape } from "@bufbuild/protobuf";
import {
  AccountGrowthSchema,
  BeingAppearanceSchema,
  type AccountGrowth,
} from "@/core/rpc/gen/companion/v1/companion_pb";
import { packagedGrowthAssets } from "@/presentation/growth/catalog";
import type { Account } from "../account";
import type { Companion } from "../companion";
import { keptWith, refusal, type Feature } from "../feature";

/** A new account takes part from its first day and has nothing yet. */
export const growthOf = keptWith((_account: Account): AccountGrowth =>
  create(AccountGrowthSchema, { enrolled: true, versionId: "first", level: 1, seenUpgradeLevel: 1 }),
);

export function changeGrowth(server: Companion, account: Account, change: Partial<AccountGrowth>): AccountGrowth {
  const growth = Object.assign(growthOf(account), change);
  server.tell(account, { type: "resource_changed", resource: "growth" });
  return growth;
}

type Worn = Omit<MessageInitShape<typeof BeingAppearanceSchema>, "$typeName" | "$unknown">;

const wearing: Record<string, (assetKey: string) => Worn> = {
  theme(assetKey) {
    const [backgroundAssetKey = "", bubbleAssetKey = ""] =
      packagedGrowthAssets.find(({ id }) => id === assetKey)?.components ?? [];
    return { themeAssetKey: assetKey, backgroundAssetKey, bubbleAssetKey };
  },
  background: (assetKey) => ({ themeAssetKey: "", backgroundAssetKey: assetKey }),
  bubble: (assetKey) => ({ themeAssetKey: "", bubbleAssetKey: assetKey }),
  frame: (assetKey) => ({ avatarFrameAssetKey: assetKey }),
};

export const growth: Feature = {
  calls: {
    getAccountGrowth: (_, { account }) => growthOf(account),
    acknowledgeGrowth: ({ seenLevel }, { server, account }) =>
      changeGrowth(server, account, { seenUpgradeLevel: Math.max(seenLevel, growthOf(account).seenUpgradeLevel) }),
    applyGrowthAppearance({ beingId, kind, assetKey, restorePersonal }, { server, account }) {
      const { availableAssetKeys, beingAppearances } = growthOf(account);
      if (assetKey && !availableAssetKeys.includes(assetKey)) throw refusal("growth.assetLocked");
      if (!beingId) return changeGrowth(server, account, { userAvatarFrameAssetKey: assetKey });
      const others = beingAppearances.filter((appearance) => appearance.beingId !== beingId);
      if (restorePersonal) return changeGrowth(server, account, { beingAppearances: others });
      const worn = beingAppearances.find((appearance) => appearance.beingId === beingId);
      const appearance = Object.assign(worn ?? create(BeingAppearanceSchema, { beingId }), wearing[kind]?.(assetKey));
      return changeGrowth(server, account, { beingAppearances: [...others, appearance] });
    },
  },
};
