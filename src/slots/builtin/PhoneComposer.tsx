/*
 * Builds the phone's composer by handing ComposerFrame the whole `ui` plus two optional pieces.
 * `after` gets a button for stickers and `quote` gets a strip that previews the quoted message.
 * Each piece is null when its data is absent, so the frame can be drawn with both, one or neither.
 * No state is kept here: presses go straight to the callbacks inside `ui`.
 */
import { Pressable, View } from "react-native";
import { defaultAppearance, Text } from "./appearance";
import { ComposerFrame, IconButton } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneComposer(ui: SlotProps<"PhoneComposer">) {
  const { text } = ui.appearance ?? defaultAppearance;
  // The sticker button is 36 by 40, and `hitSlop` widens what can be touched to 40 by 52, with
  // nothing added on the right. Disabled wins over pressed, so a disabled button stays at 0.5. The
  // quote strip depends on `quoteText` alone: with an empty text the label and the cancel button
  // go too. The text is cut to one line and takes the free width.
  return (
    <ComposerFrame
      ui={ui}
      after={
        ui.sticker ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={ui.sticker.label}
            disabled={ui.sticker.disabled}
            onPress={ui.sticker.onPress}
            hitSlop={{ top: 6, bottom: 6, left: 4 }}
            style={({ pressed }) => ({
              width: 36,
              height: 40,
              alignItems: "center",
              justifyContent: "center",
              opacity: ui.sticker?.disabled ? 0.5 : pressed ? 0.65 : 1,
            })}
          >
            <ui.Icon
              name={ui.sticker.keyboard ? "keypad-outline" : "happy-outline"}
              size={26}
              color={ui.colors.secondary}
            />
          </Pressable>
        ) : null
      }
      quote={
        ui.quoteText ? (
          <View
            style={{
              flexDirection: "row",
              alignItems: "center",
              gap: 8,
              minHeight: 32,
              paddingStart: 12,
              borderRadius: 6,
              backgroundColor: ui.colors.soft,
            }}
          >
            <Text
              style={{
                color: ui.colors.secondary,
                fontFamily: text.label.fontFamily,
                fontSize: 12,
                lineHeight: 18,
              }}
            >
              {ui.quoteLabel}
            </Text>
            <Text
              numberOfLines={1}
              style={{
                flex: 1,
                color: ui.colors.muted,
                fontFamily: text.body.fontFamily,
                fontSize: 12,
                lineHeight: 18,
              }}
            >
              {ui.quoteText}
            </Text>
            {ui.cancelQuote ? (
              <IconButton
                ui={ui}
                action={ui.cancelQuote}
                Icon={ui.Icon}
                icon="x"
                size={32}
                iconSize={16}
                color={ui.colors.muted}
                hitSlop={{ top: 3, bottom: 6, left: 6, right: 6 }}
              />
            ) : null}
          </View>
        ) : null
      }
    />
  );
}
