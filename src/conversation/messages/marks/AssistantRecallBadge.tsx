/*
 * Draws a small pill with an icon and the number of recalled memories. The caller supplies the
 * number, while the stored switch behind `useRecallDisplay` decides whether it may be seen.
 */
import { View } from "react-native";
import { useTranslation } from "@/core/i18n";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { Text } from "@/ui/kit";
import { useChatSurface } from "@/ui/surface";
import { useRecallDisplay } from "./RecallDisplayProvider";

/** How many memories a reply recalled. */
export function AssistantRecallBadge({ count }: { count: number }) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { fill } = useChatSurface();
  const { enabled, ready } = useRecallDisplay();
  // The switch starts as on, so without `ready` the badge could show before the stored choice is
  // known.
  if (!ready || !enabled || count <= 0) return null;
  return (
    <View
      className="flex-row items-center gap-1 rounded-full border border-ostrel-border px-2 py-0.5"
      style={{ backgroundColor: fill(colors.accentSoft) }}
    >
      <PresentationIcon name="book-open" size={12} color={colors.accent} />
      <Text className="font-geist text-[11px] leading-4 text-ostrel-secondary">
        {t("message.recallCount", { count })}
      </Text>
    </View>
  );
}
