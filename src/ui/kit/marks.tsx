import { View } from "react-native";
import { PresentationIcon } from "@/slots/seam/icons";
import { useTheme } from "@/slots/theme";

/** An icon on a soft disc: the sign of a sheet, or of a page that has nothing else to show. */
export function IconBadge({ name, size = 56 }: { name: string; size?: number }) {
  const { colors } = useTheme();
  return (
    <View
      className="items-center justify-center rounded-full bg-ostrel-accent-soft"
      style={{ width: size, height: size }}
    >
      <PresentationIcon name={name} size={Math.round(size * 0.42)} color={colors.accent} />
    </View>
  );
}

/** Shows whether the row around is the chosen one. */
export function ChoiceMark({ chosen }: { chosen: boolean }) {
  const { colors } = useTheme();
  return (
    <View
      className={`size-[22px] items-center justify-center rounded-full ${
        chosen ? "bg-ostrel-accent-solid" : "border border-ostrel-selection"
      }`}
    >
      {chosen && <PresentationIcon name="check" size={14} color={colors.onAccent} />}
    </View>
  );
}
