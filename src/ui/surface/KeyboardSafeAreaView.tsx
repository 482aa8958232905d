import { useContext } from "react";
import { I18nManager, StyleSheet, View, type ViewProps, type ViewStyle } from "react-native";
import { KeyboardAvoidanceContext, type Insets } from "@/slots/seam/contexts";
import { useInsets } from "@/slots/seam/environment";

export type Edge = keyof Insets;
type Mode = "padding" | "margin";

type KeyboardSafeAreaViewProps = ViewProps & { edges?: readonly Edge[]; mode?: Mode };

/** Adds the safe-area insets to its own spacing; the bottom one only while no keyboard covers it. */
export function KeyboardSafeAreaView({
  edges = ["top", "bottom"],
  mode = "padding",
  ...view
}: KeyboardSafeAreaViewProps) {
  const insets = useInsets();
  const avoidingKeyboard = useContext(KeyboardAvoidanceContext);
  const style = StyleSheet.flatten(view.style) ?? {};
  const inEffect = { ...insets, bottom: avoidingKeyboard ? 0 : insets.bottom };
  return <View {...view} style={[style, spacingWithInsets(style, mode, edges, inEffect, I18nManager.isRTL)]} />;
}

const sides = [
  { edge: "top", name: "Top", axis: "Vertical" },
  { edge: "right", name: "Right", axis: "Horizontal", logical: "End", mirrored: "Start" },
  { edge: "bottom", name: "Bottom", axis: "Vertical" },
  { edge: "left", name: "Left", axis: "Horizontal", logical: "Start", mirrored: "End" },
] as const;

export function spacingWithInsets(
  style: ViewStyle,
  mode: Mode,
  edges: readonly Edge[],
  insets: Insets,
  rightToLeft: boolean,
): ViewStyle {
  const given = style as Record<string, unknown>;
  const totals: Record<string, number> = {};
  for (const side of sides) {
    const logical = "logical" in side ? mode + (rightToLeft ? side.mirrored : side.logical) : undefined;
    const physical = mode + side.name;
    const own = (logical && given[logical]) ?? given[physical] ?? given[mode + side.axis] ?? given[mode];
    const total = (typeof own === "number" ? own : 0) + (edges.includes(side.edge) ? insets[side.edge] : 0);
    totals[physical] = total;
    // The logical side would override the physical one.
    if (logical && given[logical] !== undefined) totals[logical] = total;
  }
  return totals;
}
