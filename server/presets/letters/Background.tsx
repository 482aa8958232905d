/*
 * Draws faint ruled lines at both edges, a margin line and a postmark, in colours chosen by the
 * scheme. The first drawing has no view box, so its numbers are layout units and its percentages
 * follow the screen. The postmark keeps its own fixed size.
 */
import { View } from "react-native";
import Svg, { Circle, Defs, G, Line, Path, Pattern, Rect } from "react-native-svg";
import type { SlotProps } from "./types";

/** A sheet of writing paper that has come by post. */
export function Background(ui: SlotProps<"Background">) {
  // A background that the user has set takes the place of the paper.
  if (ui.hasBackground) return null;
  const dark = ui.colorScheme === "dark";
  const rule = dark ? "#3A342B" : "#DDE3E2";
  const mark = dark ? "#5A4A3B" : "#DACDB2";
  // The pattern's line is centred at 29.5 in a tile 30 high, so its stroke covers 29 to 30 and
  // isn't cut at the tile's edge. The left strip is 11 wide and ends where the margin line stands.
  // The postmark hangs 22 over the right edge, and the root view ignores touches.
  return (
    <View style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0, pointerEvents: "none" }}>
      <Svg width="100%" height="100%">
        <Defs>
          <Pattern id="letters-rules" width="40" height="30" patternUnits="userSpaceOnUse">
            <Line x1="0" y1="29.5" x2="40" y2="29.5" stroke={rule} strokeWidth={1} />
          </Pattern>
        </Defs>
        {/* Ruled lines only at the paper's edges, so that they don't disturb the text between them. */}
        <Rect width="11" height="100%" fill="url(#letters-rules)" />
        <Rect x="97.5%" width="2.5%" height="100%" fill="url(#letters-rules)" />
        <Line x1="11" y1="0" x2="11" y2="100%" stroke={dark ? "#5C332B" : "#EBB9AC"} strokeWidth={1} />
      </Svg>
      <Svg width={180} height={110} viewBox="0 0 180 110" style={{ position: "absolute", top: 96, right: -22 }}>
        <G fill="none" stroke={mark} strokeWidth={1.6} opacity={0.6} transform="rotate(-9 90 55)">
          <Circle cx="56" cy="55" r="34" />
          <Circle cx="56" cy="55" r="25" />
          <Path d="M40 55h32M44 47h24M44 63h24" />
          {[37, 46, 55, 64, 73].map((y) => (
            <Path key={y} d={`M94 ${y}q9-6 18 0t18 0 18 0 18 0`} />
          ))}
        </G>
      </Svg>
    </View>
  );
}
