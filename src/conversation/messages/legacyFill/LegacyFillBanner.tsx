import { ActivityIndicator, Pressable, View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { ProductText } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import type { LegacyFillPhase } from "./useLegacyChatFill";

type LegacyFillBannerProps = { phase: LegacyFillPhase; errorMessage: string; onRetry: () => void };

/** Shown above a chat while its earlier messages are being imported, or if that has failed. */
export function LegacyFillBanner({ phase, errorMessage, onRetry }: LegacyFillBannerProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const surface = useChatSurface();
  if (phase === "idle") return null;
  return (
    <View
      accessibilityLiveRegion="polite"
      className="min-h-11 w-full flex-row items-center justify-center gap-2.5 border-b border-ostrel-border px-5 py-1"
      style={{ backgroundColor: surface.fill(colors.surface) }}
    >
      {phase === "filling" ? (
        <>
          <ActivityIndicator size="small" color={colors.accent} />
          <ProductText role="caption" tone="secondary" className="shrink">
            {t("chat.legacyImport.filling")}
          </ProductText>
        </>
      ) : (
        <>
          <ProductText role="caption" tone="accent" className="shrink">
            {errorMessage || t("chat.legacyImport.fillFailed")}
          </ProductText>
          <Pressable
            accessibilityRole="button"
            hitSlop={8}
            onPress={onRetry}
            className="rounded-full bg-ostrel-accent-soft px-3 py-1.5 active:opacity-65"
          >
            <ProductText role="caption" tone="accent">
              {t("chat.legacyImport.retry")}
            </ProductText>
          </Pressable>
        </>
      )}
    </View>
  );
}
