/*
 * Lays a gradient behind a page in one of two ways. If both colours can be turned into numbers,
 * the gradient is written as a CSS text for a plain view; otherwise SVG draws the same three
 * stops.
 */
import { useId } from "react";
import { processColor, View, type ColorValue, type ViewStyle } from "react-native";
import Svg, { Defs, LinearGradient, Rect, Stop } from "react-native-svg";
import type { SlotProps } from "./types";

const fill: ViewStyle = { position: "absolute", top: 0, right: 0, bottom: 0, left: 0, pointerEvents: "none" };

/**
 * Gives two hex digits for one channel: alpha 255 at opacity 0.2 is 51, so "33". The padding turns
 * 5 into "05".
 */
const channel = (value: number) => Math.round(value).toString(16).padStart(2, "0");

/** Writes a 32-bit colour (alpha first) as a text with its alpha at the end, multiplied by `opacity`. */
const stop = (argb: number, opacity: number) =>
  `#${(argb & 0xffffff).toString(16).padStart(6, "0")}${channel((argb >>> 24) * opacity)}`;

/**
 * Platform colours come out of `processColor` as objects, so they give undefined here and lead to
 * the SVG below.
 */
const argbOf = (color: ColorValue) => {
  const value = processColor(color);
  return typeof value === "number" ? value : undefined;
};

/** The background of a page, with a faint warm glow in the top right corner. */
export function Background(ui: SlotProps<"Background">) {
  const gradientId = useId();
  // This check has to stay after `useId`, because hooks must run in the same order on each render.
  if (ui.hasBackground) return null;
  const glow = ui.colorScheme === "dark" ? ui.colors.soft : ui.colors.accentSoft;
  const glowValue = argbOf(glow);
  const endValue = argbOf(ui.colors.surface);
  if (glowValue !== undefined && endValue !== undefined) {
    const stops = `${stop(glowValue, 0.7)} 0%, ${stop(glowValue, 0.2)} 65%, ${stop(endValue, 0)} 100%`;
    return <View style={[fill, { backgroundImage: `linear-gradient(to bottom left, ${stops})` }]} />;
  }
  return (
    <View style={fill}>
      <Svg width="100%" height="100%" viewBox="0 0 100 100" preserveAspectRatio="none">
        <Defs>
          <LinearGradient id={gradientId} x1="100%" y1="0%" x2="0%" y2="100%">
            <Stop offset="0" stopColor={glow} stopOpacity={0.7} />
            <Stop offset="0.65" stopColor={glow} stopOpacity={0.2} />
            <Stop offset="1" stopColor={ui.colors.surface} stopOpacity={0} />
          </LinearGradient>
        </Defs>
        <Rect width="100" height="100" fill={`url(#${gradientId})`} />
      </Svg>
    </View>
  );
}
