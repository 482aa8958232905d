import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useGrowthStore } from "@/session/account/growth";
import { PhonePresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "../kit";
import { getYesterdayGrowthXp } from "./progress";

/** The experience points from yesterday's chats. Draws nothing if there were none. */
export function GrowthDailyFeedback() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const xp = useGrowthStore(({ state }) => getYesterdayGrowthXp(state));
  if (xp <= 0) return null;
  return (
    <View className="flex-row items-center gap-2">
      <PhonePresentationIcon name="sparkles" size={14} color={colors.accent} />
      <ProductText role="caption" tone="accent" className="shrink">
        {t("benefits.yesterdayXp", { xp })}
      </ProductText>
    </View>
  );
}
