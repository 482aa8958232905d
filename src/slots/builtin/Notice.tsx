/*
 * Renders a line of status text in one of three looks chosen by kind: a single truncated line, a
 * centred block with wide margins, or a small pill.
 */
import { View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

export function Notice(ui: SlotProps<"Notice">) {
  // Recovery text stays muted even over a background and is the one look limited to a single line.
  if (ui.kind === "recovery") {
    return (
      <Text
        numberOfLines={1}
        style={{
          paddingHorizontal: 16,
          paddingVertical: 4,
          color: ui.colors.muted,
          fontFamily: fonts.regular,
          fontSize: 12,
          lineHeight: 18,
        }}
      >
        {ui.text}
      </Text>
    );
  }
  if (ui.kind === "empty") {
    return (
      <View style={{ alignItems: "center", paddingHorizontal: 40, paddingVertical: 48 }}>
        <Text
          style={{
            maxWidth: 280,
            color: ui.hasBackground ? ui.colors.ink : ui.colors.muted,
            fontFamily: fonts.regular,
            fontSize: 13,
            lineHeight: 21,
            textAlign: "center",
          }}
        >
          {ui.text}
        </Text>
      </View>
    );
  }
  // Every remaining kind lands here, so a newly added kind appears as a pill unless it gets its
  // own branch above. History differs just in its bottom margin, 14 instead of 16.
  return (
    <View
      style={{
        alignSelf: "center",
        maxWidth: "100%",
        marginBottom: ui.kind === "history" ? 14 : 16,
        paddingHorizontal: 12,
        paddingVertical: 4,
        borderRadius: 999,
        backgroundColor: ui.fill,
      }}
    >
      <Text
        style={{
          color: ui.hasBackground ? ui.colors.ink : ui.colors.muted,
          fontFamily: fonts.medium,
          fontSize: 11,
          lineHeight: 16,
          textAlign: "center",
        }}
      >
        {ui.text}
      </Text>
    </View>
  );
}
