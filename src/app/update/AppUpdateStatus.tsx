import { ActivityIndicator, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { PrimaryButton, ProductButton, ProductText } from "@/ui/kit";
import type { UpdateError, UpdateStage } from "./updateGate";
import { formatDownloadSize, formatSize } from "./updateSizes";
import type { DownloadMetrics } from "./useDownloadMetrics";

const tabular = { fontVariant: ["tabular-nums" as const] };

interface AppUpdateStatusProps {
  stage: UpdateStage;
  /** 0 to 1. */
  progress: number;
  metrics: DownloadMetrics;
  error?: UpdateError;
  busy: boolean;
  onRetry(): void;
  downloadBytes?: number;
  onConfirm(): void;
  onDefer(): void;
}

/** What the user reads while an update is prepared or installed. */
export function AppUpdateStatus(props: AppUpdateStatusProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { stage, error, busy, downloadBytes, onRetry, onConfirm, onDefer } = props;
  if (stage === "awaitingConsent" && !error && downloadBytes !== undefined) {
    return (
      <View className="w-full max-w-[300px] gap-3">
        <ProductText className="text-center">
          {t("appUpdate.consentMessage", { size: formatDownloadSize(downloadBytes) })}
        </ProductText>
        <ProductText role="caption" tone="secondary" className="mb-1.5 text-center">
          {t("appUpdate.cachedHint")}
        </ProductText>
        <PrimaryButton label={t("appUpdate.downloadAndContinue")} disabled={busy} onPress={onConfirm} />
        <ProductButton
          variant="ghost"
          label={t("appUpdate.notNow")}
          action={{ accessibilityLabel: t("appUpdate.notNow"), disabled: busy, onPress: onDefer }}
        />
      </View>
    );
  }
  const isDownloading = stage === "downloading";
  return (
    <View className="min-h-[64px] w-full max-w-[280px] gap-2.5">
      <View className="flex-row items-center justify-between gap-3">
        <ProductText className="shrink" aria-live="polite">
          {t(error ? "appUpdate.failedTitle" : `appUpdate.${stage}`)}
        </ProductText>
        {isDownloading ? (
          <ProductText style={tabular}>{percentLabel(props)}</ProductText>
        ) : (
          !error && <ActivityIndicator size="small" color={colors.accent} />
        )}
      </View>
      {isDownloading && <DownloadProgress {...props} />}
      {error && (
        <ProductText role="caption" tone="secondary" className="mb-1.5">
          {t(`appUpdate.${error}Error`)}
        </ProductText>
      )}
      {error && !busy && <PrimaryButton label={t("appUpdate.retry")} onPress={onRetry} />}
    </View>
  );
}

type Progress = Pick<AppUpdateStatusProps, "stage" | "progress" | "metrics">;

function percentOf({ stage, progress, metrics: { downloadedBytes, totalBytes } }: Progress): number {
  const counted = downloadedBytes === undefined ? progress : totalBytes ? downloadedBytes / totalBytes : 0;
  return Math.round(Math.min(1, Math.max(0, stage === "applying" ? 1 : counted)) * 100);
}

const isTotalUnknown = ({ downloadedBytes, totalBytes }: DownloadMetrics) =>
  downloadedBytes !== undefined && totalBytes === undefined;

const percentLabel = (props: Progress) => (isTotalUnknown(props.metrics) ? "—" : `${percentOf(props)}%`);

function DownloadProgress(props: Progress & Pick<AppUpdateStatusProps, "error">) {
  const { t } = useTranslation();
  const { downloadedBytes, totalBytes, bytesPerSecond } = props.metrics;
  const percent = percentOf(props);
  const isCounted = downloadedBytes !== undefined;
  const amount = !isCounted
    ? t("appUpdate.resourceProgress")
    : totalBytes === undefined
      ? t("appUpdate.downloadedUnknownTotal", { downloaded: formatSize(downloadedBytes) })
      : `${formatSize(downloadedBytes)} / ${formatSize(totalBytes)}`;
  const speed = !isCounted
    ? t("appUpdate.speedUnavailable")
    : bytesPerSecond === undefined
      ? t("appUpdate.measuringSpeed")
      : t("appUpdate.speed", { speed: `${formatSize(bytesPerSecond)}/s` });
  // Beside a failure, words of a running download would contradict it.
  const lines = !props.error ? [amount, speed] : isCounted ? [amount] : [];
  return (
    <>
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel={t(isCounted ? "appUpdate.downloadProgress" : "appUpdate.resourceProgress")}
        {...(isTotalUnknown(props.metrics)
          ? { "aria-valuetext": t("appUpdate.totalUnknown") }
          : { "aria-valuemin": 0, "aria-valuemax": 100, "aria-valuenow": percent })}
        className="h-1 overflow-hidden rounded-full bg-ostrel-border"
      >
        <View className="h-full rounded-full bg-ostrel-accent" style={{ width: `${percent}%` }} />
      </View>
      {lines.length > 0 && (
        <View className="gap-0.5">
          {lines.map((line) => (
            <ProductText key={line} role="caption" tone="secondary" style={tabular}>
              {line}
            </ProductText>
          ))}
        </View>
      )}
    </>
  );
}
