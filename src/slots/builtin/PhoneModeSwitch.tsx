/*
 * Draws a row of icon, label, action text and chevron for switching modes. It has no press handler
 * of its own, so whatever wraps it must take the press.
 */
import { View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

export function PhoneModeSwitch(ui: SlotProps<"PhoneModeSwitch">) {
  // The label's `flex: 1` takes the free width, which pushes the action text and chevron to the
  // end.
  return (
    <View style={{ flex: 1, flexDirection: "row", alignItems: "center", minHeight: 22 }}>
      <ui.Icon name="message-square" size={20} color={ui.colors.secondary} />
      <Text
        style={{
          flex: 1,
          marginHorizontal: 12,
          color: ui.colors.ink,
          fontFamily: fonts.medium,
          fontSize: 15,
          lineHeight: 22,
        }}
      >
        {ui.label}
      </Text>
      <Text
        style={{
          marginEnd: 20,
          color: ui.colors.accent,
          fontFamily: fonts.semibold,
          fontSize: 13,
          lineHeight: 20,
        }}
      >
        {ui.actionLabel}
      </Text>
      <ui.Icon name="chevron-right" size={16} color={ui.colors.muted} />
    </View>
  );
}
