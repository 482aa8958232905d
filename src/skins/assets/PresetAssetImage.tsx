import { Image } from "expo-image";
import { useEffect, useState, type ReactNode } from "react";
import { ActivityIndicator, StyleSheet, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ProductButton } from "@/ui/kit";
import type { PresetPicture } from "./presets";
import { useVersionAsset } from "./useVersionAsset";
import { versionAssets, type LocalAsset, type VersionAsset, type VersionAssets } from "./versionAssets";

type VersionAssetViewProps<Usage extends string> = {
  client: VersionAssets;
  asset: VersionAsset;
  active: boolean;
  usage: Usage;
  views: Record<
    Usage,
    {
      ready: (local: LocalAsset, retry: () => void) => ReactNode;
      failed: (retry: () => void) => ReactNode;
      loading: () => ReactNode;
    }
  >;
};

/** Draws a published file while it loads, once it is there, or after a failure. */
function VersionAssetView<Usage extends string>(props: VersionAssetViewProps<Usage>): ReactNode {
  const { state, retry } = useVersionAsset(props.client, props.asset, props.active);
  const view = props.views[props.usage];
  if (state.status === "ready") return view.ready(state.local, retry);
  return state.phase === "failed" ? view.failed(retry) : view.loading();
}

type PresetAssetImageProps = {
  picture: PresetPicture;
  active: boolean;
  usage: "overview" | "gallery";
  /** Called with the picture's address once it has been drawn. */
  onReady?: (uri: string) => void;
};

/** A published picture of a preset: as wide as its card, or filling a gallery page. */
export function PresetAssetImage({ picture, active, usage, onReady }: PresetAssetImageProps) {
  const { width, height } = picture;
  const views = {
    ready: (local: LocalAsset, retry: () => void) => (
      <DecodedImage key={local.uri} uri={local.uri} retry={retry} onReady={onReady} />
    ),
    failed: (retry: () => void) => <RetryButton retry={retry} />,
    loading: () => active && <AssetSpinner />,
  };
  return (
    <View
      pointerEvents="box-none"
      className="items-center justify-center overflow-hidden rounded-2xl"
      style={usage === "overview" ? { width: "100%", aspectRatio: width / height } : StyleSheet.absoluteFill}
    >
      <VersionAssetView
        client={versionAssets}
        asset={picture.asset}
        active={active}
        usage={usage}
        views={{ overview: views, gallery: views }}
      />
    </View>
  );
}

export function AssetSpinner() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return <ActivityIndicator accessibilityLabel={t("versionAssets.loading")} color={colors.muted} />;
}

export function RetryButton({ retry }: { retry: () => void }) {
  const label = useTranslation().t("versionAssets.retry");
  return (
    <ProductButton
      compact
      variant="secondary"
      icon="refresh-cw"
      label={label}
      action={{ accessibilityLabel: label, onPress: retry }}
    />
  );
}

type DecodedImageProps = { uri: string; retry: () => void; onReady?: (uri: string) => void };

function DecodedImage({ uri, retry, onReady }: DecodedImageProps) {
  const [outcome, setOutcome] = useState<"loaded" | "failed">();
  useEffect(() => {
    if (outcome === "loaded") onReady?.(uri);
  }, [outcome, uri, onReady]);
  return (
    <>
      <Image
        source={{ uri }}
        contentFit="contain"
        style={[StyleSheet.absoluteFill, { pointerEvents: "none" }]}
        onLoad={() => setOutcome("loaded")}
        onError={() => setOutcome("failed")}
      />
      {outcome === "failed" && <RetryButton retry={retry} />}
    </>
  );
}
