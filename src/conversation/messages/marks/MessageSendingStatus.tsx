import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { BreathingDots } from "./BreathingDot";

/** The status appears only after this time, because most messages are sent sooner. */
export const QUIET_SEND_MS = 600;

/**
 * Marks a message that the server hasn't accepted yet. `label` replaces "sending", for example while the message is
 * being withdrawn.
 */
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
