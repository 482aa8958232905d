/*
 * Draws a floating card with a title, an optional help button and description, and a list of
 * choices that behaves as a radio group for screen readers. Selection lives with the host: a row
 * shows the selected flag it was given, and pressing it just calls that item's onPress.
 */
import { Pressable, View } from "react-native";
import { fonts, shadowStyle, Text } from "./appearance";
import { IconButton } from "./Foundation";
import type { SlotProps } from "./types";

/**
 * Item labels double as React keys, so they must be unique within one menu. An item has two
 * separate off states: disabled blocks the press, while unavailable dims the row to 0.5 and leaves
 * onPress working, so the host can respond to the tap. Both are reported through aria-disabled.
 */
export function Menu(ui: SlotProps<"Menu">) {
  // The header spacing depends on the help button, whose size of 44 sets the title row's height. A
  // title line of 20 centred in 44 has 12 free above and below, so the top padding drops from 9 to
  // 0 and the description moves up by 8, leaving a gap of 4 instead of 12. Its end padding of 44
  // then keeps the text clear of the button it now overlaps vertically. Without help, the ordinary
  // values 9, 2 and 11 apply.
  return (
    <View
      style={{
        padding: 7,
        gap: 2,
        borderRadius: 20,
        borderWidth: 1,
        borderColor: ui.colors.border,
        backgroundColor: ui.colors.surfaceRaised,
        boxShadow: shadowStyle(ui, "float"),
      }}
    >
      <View style={{ paddingStart: 11, paddingTop: ui.help ? 0 : 9, paddingBottom: 7 }}>
        <View style={{ flexDirection: "row", alignItems: "center" }}>
          <Text
            accessibilityRole="header"
            style={{ flex: 1, color: ui.colors.ink, fontFamily: fonts.semibold, fontSize: 14, lineHeight: 20 }}
          >
            {ui.title}
          </Text>
          {ui.help ? (
            <IconButton
              ui={ui}
              action={ui.help}
              Icon={ui.Icon}
              icon="help-circle"
              size={44}
              iconSize={18}
              color={ui.colors.muted}
            />
          ) : null}
        </View>
        {ui.description ? (
          <Text
            style={{
              marginTop: ui.help ? -8 : 2,
              paddingEnd: ui.help ? 44 : 11,
              color: ui.colors.secondary,
              fontFamily: fonts.regular,
              fontSize: 11,
              lineHeight: 16,
            }}
          >
            {ui.description}
          </Text>
        ) : null}
      </View>
      {ui.items.map((item) => (
        <Pressable
          key={item.label}
          accessibilityRole="radio"
          accessibilityLabel={`${item.label} ${item.description ?? ""}`}
          accessibilityHint={item.hint}
          aria-checked={Boolean(item.selected)}
          aria-disabled={Boolean(item.unavailable || item.disabled)}
          // `disabled` also changes what screen readers say, even when it is false. An unavailable choice has to be
          // announced as disabled, but still takes its press.
          disabled={item.disabled || undefined}
          onPress={item.onPress}
          style={({ pressed }) => ({
            flexDirection: "row",
            alignItems: "center",
            gap: 12,
            minHeight: 62,
            paddingHorizontal: 11,
            paddingVertical: 10,
            borderRadius: 13,
            backgroundColor: item.selected || pressed ? ui.colors.soft : undefined,
            opacity: item.unavailable ? 0.5 : 1,
          })}
        >
          <ui.Icon name={item.icon} size={19} color={item.selected ? ui.colors.accent : ui.colors.secondary} />
          <View style={{ flex: 1, gap: 1 }}>
            <Text style={{ color: ui.colors.ink, fontFamily: fonts.medium, fontSize: 13, lineHeight: 19 }}>
              {item.label}
            </Text>
            {item.description ? (
              <Text style={{ color: ui.colors.secondary, fontFamily: fonts.regular, fontSize: 11, lineHeight: 16 }}>
                {item.description}
              </Text>
            ) : null}
          </View>
          {item.selected ? <ui.Icon name="check" size={17} color={ui.colors.accent} /> : null}
        </Pressable>
      ))}
    </View>
  );
}
