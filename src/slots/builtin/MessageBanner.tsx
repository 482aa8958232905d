/*
 * Shows a raised banner for a message, with an avatar, a name, a short label and a preview.
 * Opening and dismissing are separate actions supplied by the host, and the banner holds no state
 * or timer of its own, so it stays until the host stops rendering it.
 */
import { Pressable, View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

/**
 * The three press areas are siblings, not nested, so a tap on the cross cannot also open the
 * message. Avatar and text share the same open action, but the text area alone fades while
 * pressed.
 */
export function MessageBanner(ui: SlotProps<"MessageBanner">) {
  const { colors } = ui;
  // The name can shrink and is cut to one line, while the label keeps its full width; the preview
  // is cut after two lines. The dismiss area stretches to the banner's height, so its target grows
  // with a longer preview. The shadow is given twice because elevation is what Android uses, while
  // shadowOffset, shadowOpacity and shadowRadius serve iOS.
  return (
    <View
      style={{
        flexDirection: "row",
        alignItems: "center",
        width: "100%",
        paddingStart: 14,
        borderRadius: 20,
        borderWidth: 1,
        borderColor: colors.border,
        backgroundColor: colors.surfaceRaised,
        shadowColor: colors.shadow,
        shadowOffset: { width: 0, height: 6 },
        shadowRadius: 20,
        shadowOpacity: 0.16,
        elevation: 5,
      }}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={ui.open.label}
        disabled={ui.open.disabled}
        onPress={ui.open.onPress}
      >
        {ui.avatar}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={ui.open.label}
        disabled={ui.open.disabled}
        onPress={ui.open.onPress}
        style={({ pressed }) => ({
          flex: 1,
          gap: 2,
          paddingStart: 12,
          paddingVertical: 12,
          opacity: pressed ? 0.7 : 1,
        })}
      >
        <View style={{ flexDirection: "row", alignItems: "center", gap: 8 }}>
          <Text
            numberOfLines={1}
            style={{ flexShrink: 1, color: colors.ink, fontFamily: fonts.semibold, fontSize: 14, lineHeight: 20 }}
          >
            {ui.name}
          </Text>
          <Text style={{ flexShrink: 0, color: colors.muted, fontFamily: fonts.regular, fontSize: 10, lineHeight: 16 }}>
            {ui.label}
          </Text>
        </View>
        <Text
          numberOfLines={2}
          style={{ color: colors.secondary, fontFamily: fonts.regular, fontSize: 13, lineHeight: 19 }}
        >
          {ui.preview}
        </Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={ui.dismiss.label}
        disabled={ui.dismiss.disabled}
        onPress={ui.dismiss.onPress}
        style={({ pressed }) => ({
          alignSelf: "stretch",
          width: 44,
          minHeight: 44,
          alignItems: "center",
          justifyContent: "center",
          opacity: pressed ? 0.5 : 1,
        })}
      >
        <ui.Icon name="x" size={16} color={colors.muted} />
      </Pressable>
    </View>
  );
}
