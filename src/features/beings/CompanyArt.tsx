import { View } from "react-native";
import { Circle, Path, Svg } from "react-native-svg";
import { useTheme } from "@/slots/theme";

/** A speech bubble with a heart in it. */
export function CompanyArt() {
  const { colors } = useTheme();
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <Svg width={132} height={92} viewBox="0 0 132 92">
        <Circle cx={18} cy={56} r={4} fill={colors.accentSoft} />
        <Circle cx={116} cy={24} r={6} fill={colors.accentSoft} />
        <Circle cx={108} cy={66} r={3} fill={colors.selection} />
        <Path
          d="M66 10c21 0 36 12 36 29S87 68 66 68c-4 0-8 0-11-1-5 5-11 8-18 9 3-4 5-9 5-14-8-5-12-13-12-23 0-17 15-29 36-29Z"
          fill={colors.surfaceRaised}
          stroke={colors.accent}
          strokeWidth={2}
          strokeLinejoin="round"
        />
        <Path
          d="M66 53c-9-6-14-11-14-17 0-5 3-8 7-8 3 0 5 1 7 4 2-3 4-4 7-4 4 0 7 3 7 8 0 6-5 11-14 17Z"
          fill={colors.accentSolid}
        />
      </Svg>
    </View>
  );
}
