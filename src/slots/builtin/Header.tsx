/*
 * Lays out a compact navigation bar in three parts: a history button, the chat identity, and a
 * trailing group of optional controls. Everything is drawn from the slot props and no state is
 * kept, so a press goes straight to the action object the host passed in. The bar itself comes
 * from NavigationBar, which receives the whole row through its content prop. Trailing controls
 * whose prop is missing are left out, and the group keeps a minimum width without them.
 */
import { Pressable, View } from "react-native";
import { fonts, shadowStyle, Text } from "./appearance";
import { HeaderIdentity, IconButton, NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

/**
 * The slot props are spread before compact and content, so these two win over any props of the
 * same name. Memory arrives in two independent pieces: memoryLabel puts coloured text and a
 * separator into the identity, while memory adds the layers button at the end. Either can be
 * present without the other.
 */
export function Header(ui: SlotProps<"Header">) {
  // The trailing group has a minimum width of 44 to match the fixed 44 of the history column, so
  // an empty group still balances the row. With previous and memory both set it needs 44 + 4 + 44
  // = 92 and refuses to shrink. The memory button is a plain Pressable because it carries
  // anchorRef and the expanded state. Its style callback reads memory with ?. since the null check
  // outside does not narrow the type inside a callback. Disabled (0.5) takes priority over pressed
  // (0.7).
  return (
    <NavigationBar
      {...ui}
      compact
      content={
        <>
          <View style={{ width: 44 }}>
            <IconButton
              ui={ui}
              action={ui.history}
              Icon={ui.Icon}
              icon={ui.history.icon ?? "menu"}
              size={44}
              iconSize={22}
              color={ui.colors.secondary}
              fill={ui.colors.surfaceRaised}
              raised
            >
              {ui.history.badge ? (
                <View
                  style={{
                    position: "absolute",
                    top: 9,
                    right: 9,
                    width: 8,
                    height: 8,
                    borderRadius: 4,
                    backgroundColor: ui.colors.accentSolid,
                  }}
                />
              ) : null}
            </IconButton>
          </View>
          <HeaderIdentity
            ui={ui}
            titleFont={ui.appearance?.text.heading.fontFamily ?? fonts.semibold}
            labelFont={ui.appearance?.text.label.fontFamily ?? fonts.medium}
            memory={
              ui.memoryLabel ? (
                <>
                  <Text style={{ color: ui.memoryColor }}>{ui.memoryLabel}</Text>
                  {" · "}
                </>
              ) : null
            }
            surface={{
              minHeight: 44,
              paddingStart: 7,
              paddingEnd: ui.modelAction ? 11 : 15,
              borderRadius: 999,
              backgroundColor: ui.colors.surfaceRaised,
              boxShadow: shadowStyle(ui, "card"),
            }}
          />
          <View
            style={{
              flexDirection: "row",
              alignItems: "center",
              justifyContent: "flex-end",
              gap: 4,
              flexShrink: 0,
              minWidth: 44,
            }}
          >
            {ui.accessory}
            {ui.previous ? (
              <IconButton
                ui={ui}
                action={ui.previous}
                Icon={ui.Icon}
                icon="skip-back"
                size={44}
                iconSize={20}
                color={ui.colors.secondary}
                fill={ui.colors.surfaceRaised}
                raised
              />
            ) : null}
            {ui.memory ? (
              <Pressable
                ref={ui.memory.anchorRef}
                accessibilityRole="button"
                accessibilityLabel={ui.memory.label}
                aria-expanded={Boolean(ui.memory.expanded)}
                disabled={ui.memory.disabled}
                onPress={ui.memory.onPress}
                style={({ pressed }) => ({
                  width: 44,
                  height: 44,
                  borderRadius: 22,
                  alignItems: "center",
                  justifyContent: "center",
                  backgroundColor: ui.colors.surfaceRaised,
                  boxShadow: shadowStyle(ui, "card"),
                  opacity: ui.memory?.disabled ? 0.5 : pressed ? 0.7 : 1,
                })}
              >
                <ui.Icon name="layers" size={20} color={ui.memory.color ?? ui.colors.muted} />
              </Pressable>
            ) : null}
          </View>
        </>
      }
    />
  );
}
