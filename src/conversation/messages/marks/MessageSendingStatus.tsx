import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { BreathingDots } from "./BreathingDot";

/** A message that arrives sooner needs no word about it. */
export const QUIET_SEND_MS = 600;

/** Marks a message that the server hasn't accepted yet; another `label` tells what else it is asked for. */
export function MessageSendingStatus({ label }: { label?: string }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const text = label ?? t("common.sending");
  return (
    <View accessible accessibilityLabel={text} className="h-7 items-end justify-center">
      <View className="flex-row items-center gap-1 rounded-full bg-ostrel-accent-soft px-2 py-0.5">
        <Text className="font-geist-medium text-[10px] leading-[14px] text-ostrel-accent">{text}</Text>
        <BreathingDots color={colors.accent} />
      </View>
    </View>
  );
}
