import { View } from "react-native";
import { Circle, Path, Svg } from "react-native-svg";
import { useTheme } from "@/slots/theme";

// "ostrel", x-height from 8 to 30. The r ends in a dot, as the lines of the logo do.
const letters = [
  "M0 19A11 11 0 1 1 22 19A11 11 0 1 1 0 19Z",
  "M48.5 11.2A5.5 5.5 0 1 0 44.1 19A5.5 5.5 0 1 1 38.9 26.6",
  "M70 0V24A6 6 0 0 0 76 30M64.5 8H77",
  "M92 30V8M92 19A11 11 0 0 1 101 8.2",
  "M122 19H144A11 11 0 1 0 140.8 26.8",
  "M160 0V24A6 6 0 0 0 166 30",
].join("");

export function OstrelWordmark({ width }: { width: number }) {
  const { ink, brandMark } = useTheme().colors;
  return (
    <View accessible accessibilityRole="image" accessibilityLabel="Ostrel">
      <Svg width={width} height={(width * 37) / 170} viewBox="-2 -3 170 37">
        <Path d={letters} fill="none" stroke={ink} strokeWidth={3.2} strokeLinecap="round" strokeLinejoin="round" />
        <Circle cx={104} cy={8.4} r={3.3} fill={brandMark.stroke} />
      </Svg>
    </View>
  );
}
