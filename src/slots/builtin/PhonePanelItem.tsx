/*
 * Draws one pressable cell of a panel, stacking an image, an icon tile and a label, each only when
 * given.
 */
import { Pressable, View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

/**
 * `sticker` switches the cell's look. A sticker cell fills its parent's height with a padding of
 * 5, and its icon sits in a dashed outline without a fill. Other cells grow with their content and
 * get a filled tile, whose colour depends on the scheme.
 */
export function PhonePanelItem(ui: SlotProps<"PhonePanelItem">) {
  // Image and icon don't exclude each other: with both set, both are drawn. `size` applies to the
  // icon's tile alone. Disabled is tested before pressed, so the opacity stays at 0.45.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={ui.open.label}
      disabled={ui.open.disabled}
      onPress={ui.open.onPress}
      style={({ pressed }) => ({
        width: "100%",
        height: ui.sticker ? "100%" : undefined,
        padding: ui.sticker ? 5 : 0,
        alignItems: "center",
        justifyContent: "center",
        gap: 10,
        opacity: ui.open.disabled ? 0.45 : pressed ? 0.65 : 1,
      })}
    >
      {ui.image}
      {ui.icon ? (
        <View
          style={{
            width: ui.size,
            height: ui.size,
            alignItems: "center",
            justifyContent: "center",
            borderRadius: ui.sticker ? 10 : 16,
            borderWidth: ui.sticker ? 1 : 0,
            borderStyle: ui.sticker ? "dashed" : "solid",
            borderColor: ui.colors.muted,
            backgroundColor: ui.sticker
              ? undefined
              : ui.colorScheme === "dark"
                ? ui.colors.soft
                : ui.colors.surfaceRaised,
          }}
        >
          <ui.Icon name={ui.icon} size={ui.sticker ? 32 : 28} color={ui.colors.secondary} />
        </View>
      ) : null}
      {ui.label ? (
        <Text
          style={{
            color: ui.colors.secondary,
            fontFamily: fonts.regular,
            fontSize: 13,
            lineHeight: 18,
            textAlign: "center",
          }}
        >
          {ui.label}
        </Text>
      ) : null}
    </Pressable>
  );
}
