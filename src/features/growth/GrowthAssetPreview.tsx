/*
 * Draws a small sample of a growth asset and gives its name in the current language. The outer
 * component drops what can't be shown and hides the sample from touch and screen readers. Inside,
 * the asset's id is tried as a background, a frame and a bubble in turn, and whatever matches none
 * of them is shown as a shrunken keepsake page with sample text.
 */
import { Image, StyleSheet, View } from "react-native";
import { growthBubble, GrowthBubbleStamp } from "@/conversation/messages";
import { currentLocale, useTranslation } from "@/core/i18n";
import type { GrowthAsset } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useTheme } from "@/slots/theme";
import { isCoverFor } from "@/ui/growth/paper";
import { growthBackground, growthFrame } from "@/ui/growth/pictures";
import { ProductText } from "@/ui/kit";
import { KeepsakePaper } from "./paper/KeepsakePaper";

/**
 * Only a missing name falls back to an empty string. Chinese and English don't stand in for each
 * other.
 */
export const assetName = ({ name }: { name?: { zh: string; en: string } }) =>
  (currentLocale().startsWith("zh") ? name?.zh : name?.en) ?? "";

type GrowthAssetPreviewProps = { asset?: GrowthAsset; compact?: boolean };

/** A small picture of something that growth unlocks. */
export function GrowthAssetPreview({ asset, compact = false }: GrowthAssetPreviewProps) {
  if (!asset || (asset.kind === "cover" && !isCoverFor(asset.keepsakeKind))) return null;
  return (
    <View
      pointerEvents="none"
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      className="items-center justify-center overflow-hidden rounded-2xl bg-ostrel-soft"
      style={{ height: compact ? 88 : 164 }}
    >
      <Look asset={asset} compact={compact} />
    </View>
  );
}

/**
 * The first lookup that finds something decides the picture, so the order matters if an id is
 * known to more than one.
 */
function Look({ asset, compact }: { asset: GrowthAsset; compact: boolean }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const background = growthBackground(asset.id);
  if (background) return <Image source={background} resizeMode="cover" style={styles.fill} />;

  const frame = growthFrame(asset.id, true);
  if (frame) {
    return (
      <View className="size-16 items-center justify-center rounded-full bg-ostrel-accent-soft">
        <ProductText role="label" tone="accent">
          O
        </ProductText>
        <Image source={frame} resizeMode="contain" style={styles.frame} />
      </View>
    );
  }
  const bubble = growthBubble(asset.id, colors, (color) => color, "assistant");
  if (bubble) {
    return (
      <View style={[{ padding: 14, margin: 12, alignSelf: "stretch" }, bubble]}>
        <ProductText numberOfLines={compact ? 1 : 2}>{t("growth.previewBeing")}</ProductText>
        <GrowthBubbleStamp assetKey={asset.id} />
      </View>
    );
  }
  // A cover goes into `coverAssetKey` and is drawn on the kind of keepsake it belongs to. Other
  // assets serve as the layout.
  const isCover = asset.kind === "cover";
  const sample = {
    kind: isCover ? asset.keepsakeKind : asset.kind,
    title: assetName(asset),
    layoutAssetKey: isCover ? "" : asset.id,
    coverAssetKey: isCover ? asset.id : "",
    beingId: "",
  };
  // The page is laid out 300 wide and then scaled from its top edge. At its minimum height of 540,
  // a scale of 0.25 gives 75 by 135, which fits the height of 164; the compact 0.13 gives about 39
  // by 70 for 88.
  return (
    <View style={[styles.paper, { transform: [{ scale: compact ? 0.13 : 0.25 }] }]}>
      <KeepsakePaper work={sample} parts={[{ text: t("growth.previewBeing") }]} page={0} total={1} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { width: "100%", height: "100%" },
  frame: { position: "absolute", top: -4, left: -4, width: 72, height: 72 },
  paper: { position: "absolute", top: 7, width: 300, transformOrigin: "top" },
});
