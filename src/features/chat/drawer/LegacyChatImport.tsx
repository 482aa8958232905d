import { Pressable } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useLeaveFor } from "./useLeaveFor";

/** Leads to the chats of the earlier website account. */
export function LegacyChatImport({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const leaveFor = useLeaveFor(onClose);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t("chat.legacyImport.button")}
      onPress={leaveFor({ pathname: "/beings/import/confirm", params: { source: "website" } })}
      className="min-h-11 flex-row items-center gap-3 rounded-xl px-3 py-1.5 active:bg-ostrel-hover"
    >
      <PresentationIcon name="globe" size={19} color={colors.secondary} />
      <Text className="flex-1 font-geist-medium text-[13px]/[19px] text-ostrel-ink">
        {t("chat.legacyImport.button")}
      </Text>
    </Pressable>
  );
}
