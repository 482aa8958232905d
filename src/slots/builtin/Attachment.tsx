/*
 * Draws a file as one pressable card: an icon, the name above the size, and a mark at the end that
 * tells the file's state. The card keeps no state of its own; texts, flags, colours and the press
 * handler come in through `ui`.
 */
import { ActivityIndicator, Pressable, View } from "react-native";
import { fonts, Text } from "./appearance";
import type { SlotProps } from "./types";

/**
 * The mark at the end is chosen in order: `loading` is tested before `available`, so a file that
 * is both shows the spinner, and the download icon is left for a file that is neither. Loading
 * alone doesn't block presses; that takes `ui.open.disabled`.
 */
export function Attachment(ui: SlotProps<"Attachment">) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={ui.open.label}
      disabled={ui.open.disabled}
      onPress={ui.open.onPress}
      style={({ pressed }) => ({
        flexDirection: "row",
        alignItems: "center",
        gap: 11,
        width: 270,
        maxWidth: "100%",
        minHeight: 58,
        paddingHorizontal: 14,
        paddingVertical: 9,
        borderRadius: 12,
        borderWidth: 1,
        borderColor: ui.colors.border,
        backgroundColor: ui.colors.surfaceRaised,
        opacity: pressed ? 0.7 : 1,
      })}
    >
      <ui.Icon name="file-text" size={21} color={ui.colors.accent} />
      <View style={{ flex: 1, gap: 1 }}>
        <Text
          numberOfLines={1}
          // Cuts long names in the middle, because their ends tell "report-v2.pdf" from "report-v3.pdf".
          ellipsizeMode="middle"
          style={{ color: ui.colors.ink, fontFamily: fonts.medium, fontSize: 12.5, lineHeight: 18 }}
        >
          {ui.name}
        </Text>
        <Text style={{ color: ui.colors.muted, fontFamily: fonts.regular, fontSize: 10.5, lineHeight: 15 }}>
          {ui.sizeLabel}
        </Text>
      </View>
      {ui.loading ? (
        <ActivityIndicator size="small" color={ui.colors.accent} />
      ) : ui.available ? (
        <ui.Icon name="check-circle" size={17} color={ui.colors.success} />
      ) : (
        <ui.Icon name="download" size={17} color={ui.colors.secondary} />
      )}
    </Pressable>
  );
}
