/*
 * Wraps a panel's content in a bordered area and adds page dots when there is more than one page.
 */
import { View } from "react-native";
import type { SlotProps } from "./types";

export function PhonePanel(ui: SlotProps<"PhonePanel">) {
  // Panels of kind "actions" are as tall as their content and padded; other kinds fill the space
  // and get no padding.
  const actions = ui.kind === "actions";
  // `pagination` holds one flag per page, so `[true, false]` draws a strong dot and a faint one.
  // One page or none draws no dots.
  return (
    <View
      style={{
        flex: actions ? undefined : 1,
        paddingTop: actions ? 20 : 0,
        paddingBottom: actions ? 24 : 0,
        borderTopWidth: 1,
        borderTopColor: ui.colors.border,
        backgroundColor: actions && ui.colorScheme === "dark" ? ui.colors.surface : ui.colors.soft,
      }}
    >
      {ui.content}
      {ui.pagination.length > 1 ? (
        <View
          accessible
          accessibilityLabel={ui.pageLabel}
          style={{ flexDirection: "row", justifyContent: "center", gap: 10, marginTop: 24 }}
        >
          {ui.pagination.map((shown, page) => (
            <View
              key={page}
              style={{
                width: 7,
                height: 7,
                borderRadius: 3.5,
                backgroundColor: shown ? ui.colors.secondary : ui.colors.border,
              }}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}
