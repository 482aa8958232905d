import type { ReactNode } from "react";
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import type { AccountGrowth, GrowthRoute } from "@/core/rpc/gen/companion/v1/companion_pb";
import { useTheme } from "@/slots/theme";
import { ProductText } from "../kit/ProductText";
import { levelProgress } from "./progress";

type GrowthProgressProps = {
  state: AccountGrowth | null;
  /** From `getGrowthRoute`. */
  route: GrowthRoute | undefined;
  /** Growth can be started. */
  open?: boolean;
  compact?: boolean;
  showHint?: boolean;
  showProgressLabel?: boolean;
  emphasizeLevel?: boolean;
  levelAction?: ReactNode;
  /** Stands right after the level's number. */
  levelLabel?: string;
  title?: string;
  description?: string;
};

/** The account's level, and how far it has come on the way to the next. */
export function GrowthProgress(props: GrowthProgressProps) {
  const { state, route, open = false, compact = false, showHint = true, title, levelAction } = props;
  const { t } = useTranslation();
  if (!state?.enrolled) {
    return (
      <ProductText tone="secondary" style={{ fontSize: 13 }}>
        {t(open ? "growth.start" : "growth.closed")}
      </ProductText>
    );
  }
  const progress = levelProgress(state, route);
  return (
    <View className="gap-2">
      <View className="flex-row flex-wrap items-center gap-2">
        {title && <ProductText role="heading">{title}</ProductText>}
        <ProductText
          role="numeric"
          tone={props.emphasizeLevel ? "accent" : "ink"}
          style={compact ? { fontSize: 26, lineHeight: 32 } : { fontSize: 40, lineHeight: 48 }}
        >
          {t("growth.level", { level: state.level })}
        </ProductText>
        {props.levelLabel && (
          <ProductText role="caption" tone="secondary">
            {props.levelLabel}
          </ProductText>
        )}
        {title ? (
          levelAction
        ) : (
          <View className="ml-auto">
            {levelAction ??
              (showHint && (
                <ProductText role="caption" tone="secondary">
                  {t("growth.progress")}
                </ProductText>
              ))}
          </View>
        )}
      </View>
      {props.description && <ProductText tone="secondary">{props.description}</ProductText>}
      {progress ? (
        <>
          {props.showProgressLabel && (
            <ProductText role="caption" tone="secondary">
              {t("growth.progress")}
            </ProductText>
          )}
          <ProgressBar {...progress} height={compact ? 6 : 10} showHint={showHint} />
        </>
      ) : (
        <ProductText role="caption" tone="secondary">
          {t("growth.progressUnavailable")}
        </ProductText>
      )}
    </View>
  );
}

type ProgressBarProps = { percent: number; isAtCap: boolean; height: number; showHint: boolean };

function ProgressBar({ percent, isAtCap, height, showHint }: ProgressBarProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const hint = t(isAtCap ? "growth.cap" : "growth.progressHint");
  return (
    <>
      <View
        accessible
        role="progressbar"
        aria-label={t("growth.progress")}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={Math.round(percent)}
        aria-valuetext={hint}
        style={{ height, borderRadius: 999, overflow: "hidden", backgroundColor: colors.border }}
      >
        <View style={{ width: `${percent}%`, height, borderRadius: 7, backgroundColor: colors.accent }} />
      </View>
      {(showHint || isAtCap) && (
        <ProductText role="caption" tone="secondary">
          {hint}
        </ProductText>
      )}
    </>
  );
}
