import { View } from "react-native";
import { Circle, Ellipse, Svg } from "react-native-svg";
import type { HippocampusPalette } from "./palette";

/** Stands for a personality that nobody knows yet. */
export const PersonalityImprint = ({ palette: { warm } }: { palette: HippocampusPalette }) => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" pointerEvents="none">
    <Svg width={67} height={67} viewBox="0 0 80 80">
      {Array.from({ length: 12 }, (_, index) => (
        <Ellipse
          key={index}
          cx={40}
          cy={40}
          rx={15}
          ry={31}
          fill="none"
          stroke={warm}
          strokeWidth={0.55}
          opacity={0.5}
          transform={`rotate(${index * 15} 40 40)`}
        />
      ))}
      <Circle cx={40} cy={40} r={2} fill={warm} />
    </Svg>
  </View>
);
