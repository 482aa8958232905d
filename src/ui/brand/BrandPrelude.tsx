import type { ReactNode } from "react";
import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { OstrelLogo, useTheme } from "@/slots/theme";
import { Text } from "../kit";
import { MovingPrelude } from "./MovingPrelude";
import { PreludeLayout } from "./PreludeLayout";

type BrandPreludeProps = {
  /** Shown below the brand: a button to continue, the progress of a sync, or a spinner. */
  mode?: "interactive" | "syncing" | "loading";
  onContinue?: () => void;
  /** The share of the sync that is done. */
  progress?: number;
  /** Replaces the spinner. */
  loadingContent?: ReactNode;
  /** False while the brand's fonts can't be used yet. */
  fontsReady?: boolean;
  loadingLabel?: string;
};

/**
 * The brand on a screen of its own. Only the interactive one is animated: the others may disappear at any moment, and
 * the first one of the app is drawn before the animation code has loaded.
 */
export function BrandPrelude({ mode = "interactive", onContinue, progress = 0, ...props }: BrandPreludeProps) {
  if (mode === "interactive") return <MovingPrelude onContinue={onContinue} />;
  return (
    <PreludeLayout logo={<OstrelLogo size={72} />} fontsReady={props.fontsReady}>
      {mode === "syncing" ? <SyncProgress progress={progress} /> : <Loading {...props} />}
    </PreludeLayout>
  );
}

function SyncProgress({ progress }: { progress: number }) {
  const { t } = useTranslation();
  const percent = Math.round(Math.min(Math.max(progress, 0), 1) * 100);
  return (
    <View className="w-60">
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel={t("common.syncingData")}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        className="h-1 overflow-hidden rounded-full bg-ostrel-border"
      >
        <View className="h-full rounded-full bg-ostrel-accent-solid" style={{ width: `${percent}%` }} />
      </View>
      <View className="mt-3 flex-row justify-between">
        <Text className="font-geist-medium text-[13px]/[20px] text-ostrel-ink">{t("common.syncingData")}</Text>
        <Text className="font-geist text-[13px]/[20px] text-ostrel-secondary">{percent}%</Text>
      </View>
      <Text className="mt-1 font-geist text-[12px]/[20px] text-ostrel-muted">{t("common.syncingExitWarning")}</Text>
    </View>
  );
}

function Loading({ loadingContent, loadingLabel, fontsReady = true }: BrandPreludeProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  if (loadingContent !== undefined) return <View className="w-full items-center">{loadingContent}</View>;
  const label = loadingLabel ?? t("common.loading");
  return (
    <View className="flex-row items-center gap-2.5">
      <ActivityIndicator size="small" color={colors.accent} accessibilityLabel={label} />
      <Text
        aria-live="polite"
        className="text-[13px]/[20px] text-ostrel-secondary"
        style={fontsReady && { fontFamily: "Geist_400Regular" }}
      >
        {label}
      </Text>
    </View>
  );
}
