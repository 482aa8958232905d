/*
 * Draws rays from the top right corner and two fields of dots, one in that corner and one at the
 * bottom left. The shapes are computed once, when the module loads, so a render only picks colours
 * for the scheme. With a background of the user's own, nothing is drawn.
 */
import { View } from "react-native";
import Svg, { Circle, Path } from "react-native-svg";
import type { SlotProps } from "./types";

const STEP = 17;
/** Screen dots that shrink on their way from the corner. */
const dots = Array.from({ length: 15 * 15 }, (_, index) => {
  const column = index % 15;
  const row = Math.floor(index / 15);
  // Column 3 of row 4 is 5 steps from the corner: 6.4 - 5 * 0.46 = 4.1. Beyond about 12.6 steps
  // the radius falls to 0.6 or less and the dot is dropped.
  const radius = 6.4 - Math.hypot(column, row) * 0.46;
  // Odd rows move right by half a step, 8.5, as in a printed screen.
  return { x: (column + (row % 2) / 2) * STEP, y: row * STEP, radius };
}).filter(({ radius }) => radius > 0.6);

const rays = Array.from({ length: 12 }, (_, index) => {
  // 1400 is longer than the diagonal of the 390 by 844 view box, about 930, so a ray's outer end
  // stays out of sight.
  const edge = (angle: number) => `${Math.cos(angle) * 1400} ${Math.sin(angle) * 1400}`;
  const start = (index * Math.PI) / 12 + Math.PI / 2;
  return `M0 0L${edge(start)}L${edge(start + Math.PI / 24)}Z`;
}).join("");

/** The corner of a comic's page. */
export function Background(ui: SlotProps<"Background">) {
  if (ui.hasBackground) return null;
  const dark = ui.colorScheme === "dark";
  return (
    <View
      style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0, overflow: "hidden", pointerEvents: "none" }}
    >
      <Svg width="100%" height="100%" viewBox="0 0 390 844" preserveAspectRatio="xMaxYMin slice">
        <Path d={rays} fill={dark ? "#241A42" : "#FFEDAA"} transform="translate(390 0)" />
      </Svg>
      <Svg width={260} height={260} style={{ position: "absolute", left: 0, bottom: 0, transform: [{ scaleY: -1 }] }}>
        {dots.map(({ x, y, radius }) => (
          <Circle key={`${x} ${y}`} cx={x} cy={y} r={radius} fill={dark ? "#3B2A72" : "#FFC9A3"} />
        ))}
      </Svg>
      <Svg width={260} height={260} style={{ position: "absolute", right: 0, top: 0, transform: [{ scaleX: -1 }] }}>
        {dots.map(({ x, y, radius }) => (
          <Circle key={`${x} ${y}`} cx={x} cy={y} r={radius} fill={dark ? "#2A2F70" : "#FFD24D"} />
        ))}
      </Svg>
    </View>
  );
}
