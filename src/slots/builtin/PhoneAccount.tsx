/*
 * Draws an account row with avatar, name, optional badge and identifier, where the whole row is
 * one button that runs the open action. The row is built once and then either returned bare or
 * placed inside a card, depending on the variant.
 */
import { Pressable, View } from "react-native";
import { defaultAppearance, Text } from "./appearance";
import { Surface } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneAccount(ui: SlotProps<"PhoneAccount">) {
  // Text styles fall back to the default appearance when the host sets none, so heading and
  // caption can be read below without further checks.
  const { text } = ui.appearance ?? defaultAppearance;
  const { colors } = ui;
  const plain = ui.variant === "plain";
  // The action label and chevron are decoration inside the row's button, not a control of their
  // own. A disabled row drops them, which is its visual cue, as the opacity reacts to pressing
  // alone. Without an action label the pill loses its fill and side padding, leaving a bare
  // chevron. Badge colours fall back one by one, so a host may override just the border.
  const row = (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={ui.open.label}
      disabled={ui.open.disabled}
      onPress={ui.open.onPress}
      style={({ pressed }) => ({
        flexDirection: "row",
        alignItems: "center",
        gap: 12,
        minHeight: 80,
        paddingVertical: 8,
        paddingHorizontal: plain ? 0 : 14,
        opacity: pressed ? 0.65 : 1,
      })}
    >
      {ui.avatar}
      <View style={{ flex: 1, gap: 3 }}>
        <View style={{ flexDirection: "row", alignItems: "center", gap: 8 }}>
          <Text numberOfLines={1} style={[text.heading, { flexShrink: 1, color: colors.ink }]}>
            {ui.name}
          </Text>
          {ui.badge ? (
            <View
              style={{
                paddingHorizontal: 8,
                paddingVertical: 1,
                borderRadius: 999,
                borderWidth: 1,
                borderColor: ui.badgeColors?.border ?? colors.border,
                backgroundColor: ui.badgeColors?.background ?? colors.accentSoft,
              }}
            >
              <Text
                numberOfLines={1}
                style={[text.caption, { color: ui.badgeColors?.text ?? colors.accent, fontSize: 10, lineHeight: 16 }]}
              >
                {ui.badge}
              </Text>
            </View>
          ) : null}
        </View>
        <Text numberOfLines={1} style={[text.caption, { color: colors.secondary }]}>
          {ui.identifier}
        </Text>
      </View>
      {ui.open.disabled ? null : (
        <View
          style={{
            flexDirection: "row",
            alignItems: "center",
            gap: 4,
            minHeight: 44,
            paddingStart: ui.actionLabel ? 14 : 0,
            paddingEnd: ui.actionLabel ? 10 : 0,
            borderRadius: 999,
            backgroundColor: ui.actionLabel ? colors.surfaceRaised : undefined,
          }}
        >
          {ui.actionLabel ? <Text style={[text.caption, { color: colors.secondary }]}>{ui.actionLabel}</Text> : null}
          <ui.Icon name="chevron-right" size={16} color={colors.muted} />
        </View>
      )}
    </Pressable>
  );
  // The plain row has no side padding and no surface, so its container decides the inset. The card
  // version gets its 14 from the row itself.
  if (plain) return row;
  // The variant comes after the spread so that Surface receives "card" whatever value the slot
  // props carried.
  return (
    <Surface {...ui} variant="card">
      {row}
    </Surface>
  );
}
