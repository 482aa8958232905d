import { Platform } from "react-native";
import { Circle, Path, Polyline, Svg } from "react-native-svg";
import type { BrandLogoComponent } from "../builtin/types";
import { useTheme } from "./context";
import { ostrelLogoGeometry as geometry } from "./logoGeometry";

// In the browser, an SVG passes its attributes to the page unchanged, so the label needs the browser's name for it.
const label = Platform.OS === "web" ? { "aria-label": "Ostrel" } : { accessibilityLabel: "Ostrel" };
/** Browsers make a drawing smaller than its size when a long text stands beside it. */
const unsqueezed = { flexShrink: 0 };

export const OstrelLogo: BrandLogoComponent = ({ size, stroke, fill, emphasized }) => {
  const { brandMark } = useTheme().colors;
  const factor = emphasized ? 1.1 : 1;
  const line = { stroke: stroke ?? brandMark.stroke, strokeLinecap: "round", strokeLinejoin: "round" } as const;
  return (
    <Svg width={size} height={size} viewBox={geometry.viewBox} style={unsqueezed} {...label}>
      <Path d={geometry.heart} fill={fill ?? brandMark.fill} strokeWidth={geometry.outline * factor} {...line} />
      {geometry.wires.map((points) => (
        <Polyline key={points} points={points} fill="none" strokeWidth={geometry.wire * factor} {...line} />
      ))}
      {geometry.dots.map(({ x, y }) => (
        <Circle key={`${x},${y}`} cx={x} cy={y} r={geometry.dot * factor} fill={line.stroke} />
      ))}
    </Svg>
  );
};
