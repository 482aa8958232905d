/*
 * Shows a centred line of text between the messages. Dates and the history note get a tilted,
 * outlined box, while other kinds stay plain and muted.
 */
import { View } from "react-native";
import { fonts, Text } from "./appearance";
import { penOf } from "./palette";
import type { SlotProps } from "./types";

/** What a narrator would say, in a box of its own. */
export function Notice(ui: SlotProps<"Notice">) {
  // Decides both the box and the type inside it. The "empty" kind isn't boxed, and its larger
  // padding wins because it comes last in the style list.
  const boxed = ui.kind === "date" || ui.kind === "history";
  return (
    <View
      style={[
        { alignSelf: "center", maxWidth: "100%", paddingHorizontal: 12, paddingVertical: 4 },
        boxed && {
          marginBottom: 16,
          borderWidth: 2,
          borderColor: penOf(ui.colorScheme),
          backgroundColor: ui.colors.soft,
          transform: [{ rotate: "-1.5deg" }],
        },
        ui.kind === "empty" && { paddingVertical: 48, paddingHorizontal: 40 },
      ]}
    >
      <Text
        style={{
          color: boxed ? ui.colors.ink : ui.colors.muted,
          fontFamily: boxed ? fonts.semibold : fonts.regular,
          fontSize: boxed ? 11 : 13,
          lineHeight: boxed ? 16 : 20,
          textAlign: "center",
        }}
      >
        {ui.text}
      </Text>
    </View>
  );
}
