import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { BreathingDots } from "./BreathingDot";

/** A message that arrives sooner needs no word about it. */
export const QUIET_SEND_MS = 600;

/** Marks a message that the server hasn't accepted yet. */
export function MessageSendingStatus() {
  const { t } = useTranslation();
  const { colors } = useTheme();
  return (
    <View accessible accessibilityLabel={t("common.sending")} className="h-7 items-end justify-center">
      <View className="flex-row items-center gap-1 rounded-full bg-ostrel-accent-soft px-2 py-0.5">
        <Text className="font-geist-medium text-[10px] leading-[14px] text-ostrel-accent">{t("common.sending")}</Text>
        <BreathingDots color={colors.accent} />
      </View>
    </View>
  );
}
