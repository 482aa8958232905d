import { Pressable } from "react-native";
import { featuredTimeZoneLabel } from "@/core/timeZones/timeZoneLabels";
import { PresentationIcon } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { ProductText } from "../../kit";

type TimeZoneButtonProps = { timeZone: string; accessibilityLabel: string; disabled?: boolean; onPress: () => void };

export const timeZoneText = (timeZone: string) => {
  const { label, offset } = featuredTimeZoneLabel(timeZone);
  return `${label} · ${offset}`;
};

/** Looks like the text field above it; a sheet offers the choice. */
export function TimeZoneButton({ timeZone, ...button }: TimeZoneButtonProps) {
  const { colors } = useTheme();
  return (
    <Pressable
      {...button}
      accessibilityRole="button"
      className="min-h-[52px] flex-row items-center gap-2 rounded-[14px] border border-ostrel-border bg-ostrel-surface-raised px-3 active:opacity-65"
    >
      <PresentationIcon name="globe" size={18} color={colors.muted} />
      <ProductText numberOfLines={1} className="flex-1">
        {timeZoneText(timeZone)}
      </ProductText>
      <PresentationIcon name="chevron-down" size={18} color={colors.muted} />
    </Pressable>
  );
}
