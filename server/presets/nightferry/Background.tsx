/*
 * Paints one night scene in a view box of 390 by 844: sky, moon, stars, hills, water, ferry and
 * reflections. Later shapes cover earlier ones, so their order is the depth of the picture: the
 * water hides the foot of the hills, and the ferry lies over the waves. The colour scheme isn't
 * consulted, and the page kind changes only the ferry's strength. The tables above the component
 * hold positions in view box units.
 */
import { View } from "react-native";
import Svg, { Circle, Defs, Ellipse, G, LinearGradient, Path, RadialGradient, Rect, Stop } from "react-native-svg";
import type { SlotProps } from "./types";

/** Across, down and size, as seen on a screen of 390 × 844. */
const stars = [
  [24, 96, 1.1],
  [58, 182, 0.8],
  [83, 62, 1.5],
  [112, 248, 0.9],
  [141, 128, 1],
  [166, 42, 0.8],
  [187, 205, 1.4],
  [214, 88, 0.9],
  [236, 300, 1],
  [251, 156, 0.8],
  [272, 52, 1.2],
  [296, 262, 0.9],
  [345, 214, 1.1],
  [368, 118, 0.8],
  [376, 318, 1.2],
  [34, 316, 1.2],
  [72, 388, 0.8],
  [152, 356, 1],
  [204, 402, 0.8],
  [318, 372, 0.9],
  [356, 438, 0.8],
  [18, 462, 0.9],
  [118, 452, 0.8],
  [262, 446, 1],
] as const;

/**
 * The windows are 9 apart. Each is drawn from 4 left of its number and is 5 wide: 268 covers 264
 * to 269, and 313 covers 309 to 314. That keeps them all inside the cabin, which spans 260 to 318.
 */
const windows = [268, 277, 286, 295, 304, 313];

/** The lantern on the water: down, width and strength. */
const glints = [
  [619, 46, 0.5],
  [625, 36, 0.4],
  [632, 42, 0.3],
  [640, 26, 0.26],
  [649, 32, 0.2],
  [659, 16, 0.15],
  [671, 20, 0.1],
] as const;

/** The sky over a strait at night, with the last ferry under way. */
export function Background(ui: SlotProps<"Background">) {
  // A background that the user has set replaces the whole scene.
  if (ui.hasBackground) return null;
  // The scene fills the screen and is anchored at the bottom, so what doesn't fit is cut from the
  // top or equally from both sides. On a screen of 390 by 700, the upper 144 units are lost and
  // the deck at 600 appears at 456. Glints are centred on 290 by taking off half their width: one
  // 46 wide runs from 267 to 313. The moon's glow uses the same coordinates as its circle, so the
  // two must be moved together.
  return (
    <View style={{ position: "absolute", top: 0, right: 0, bottom: 0, left: 0, pointerEvents: "none" }}>
      <Svg width="100%" height="100%" viewBox="0 0 390 844" preserveAspectRatio="xMidYMax slice">
        <Defs>
          <LinearGradient id="ferry-sky" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#0A1120" />
            <Stop offset="0.55" stopColor="#14213B" />
            <Stop offset="0.72" stopColor="#26365A" />
          </LinearGradient>
          <RadialGradient id="ferry-moon" cx="318" cy="128" r="120" gradientUnits="userSpaceOnUse">
            <Stop offset="0" stopColor="#4B5F8E" stopOpacity={0.4} />
            <Stop offset="0.3" stopColor="#36497A" stopOpacity={0.25} />
            <Stop offset="1" stopColor="#36497A" stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Rect width="390" height="844" fill="url(#ferry-sky)" />
        <Circle cx="318" cy="128" r="120" fill="url(#ferry-moon)" />
        {/* The moon is dim, as behind a cloud, because text passes over it. */}
        <Path d="M318 106a22 22 0 1 0 20 31 18 18 0 0 1-20-31Z" fill="#36446F" />
        {stars.map(([x, y, r]) => (
          <Circle key={`${x} ${y}`} cx={x} cy={y} r={r} fill="#DCE6FF" fillOpacity={0.7} />
        ))}
        <Path d="M0 604c40-16 70-22 104-14s58-10 92-6 42 18 66 20h128v40H0Z" fill="#1A2846" />
        <Rect y="608" width="390" height="236" fill="#13203A" />
        <Path d="M0 660c50-9 90 9 146 2s96-11 142-3 70 4 102-3v188H0Z" fill="#101B33" />
        <Path d="M0 722c66-10 118 10 182 3s128-13 208-1v120H0Z" fill="#0D172C" />
        {/* The ferry is fainter on product pages, where text stands across it. */}
        <G opacity={ui.pageKind === "product" ? 0.35 : 1}>
          <Path d="M248 600h82l-9 14h-64Z" fill="#0A1222" />
          <Path d="M260 590h58v10h-58ZM276 581h26v9h-26ZM292 571h6v10h-6Z" fill="#0E1830" />
          {windows.map((x) => (
            <Rect key={x} x={x - 4} y="593" width="5" height="4" rx="1" fill="#F7B985" />
          ))}
          <Circle cx="295" cy="569" r="2.4" fill="#FFD9B0" />
          {glints.map(([y, width, opacity]) => (
            <Rect
              key={y}
              x={290 - width / 2}
              y={y}
              width={width}
              height="1.6"
              rx="0.8"
              fill="#F7B985"
              fillOpacity={opacity}
            />
          ))}
        </G>
        <Ellipse cx="90" cy="690" rx="46" ry="1" fill="#3A4D78" fillOpacity={0.6} />
        <Ellipse cx="214" cy="752" rx="62" ry="1" fill="#33456A" fillOpacity={0.6} />
      </Svg>
    </View>
  );
}
