/*
 * Places one chat message on a phone, with the avatar beside a column of bubble, quote and status.
 */
import { View } from "react-native";
import { Bubble, bubbleContentStyle, bubbleTextStyle } from "./Bubble";
import type { SlotProps } from "./types";

export function PhoneMessage(ui: SlotProps<"PhoneMessage">) {
  const fromUser = ui.role === "user";
  // `row-reverse` moves the user's avatar to the right without changing the order of children. A
  // withdrawn message is centred and loses the minimum height. Stickers and withdrawn messages
  // stay unframed even with `customBubble` set.
  return (
    <View
      style={{
        flexDirection: fromUser ? "row-reverse" : "row",
        alignItems: "flex-start",
        justifyContent: ui.withdrawn ? "center" : "flex-start",
        gap: 8,
        minHeight: ui.withdrawn ? undefined : 39,
      }}
    >
      {ui.avatar ? <View style={{ flexShrink: 0 }}>{ui.avatar}</View> : null}
      <View style={{ maxWidth: "78%", flexShrink: 1, alignItems: fromUser ? "flex-end" : "flex-start" }}>
        <Bubble ui={ui} role={ui.role} framed={ui.customBubble && ui.kind !== "sticker_message" && !ui.withdrawn}>
          {ui.body(ui.customBubble ? bubbleContentStyle : undefined, bubbleTextStyle(ui))}
        </Bubble>
        {ui.quote}
        {ui.status}
      </View>
    </View>
  );
}
