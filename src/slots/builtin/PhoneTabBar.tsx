/*
 * Draws the phone's tab bar as a rounded, floating strip with equally wide tabs. PhoneTabBar lays
 * out the strip and hands each item to Tab, which draws the icon, badge and label. Which tab is
 * active comes from the items; no selection is stored here, so a press changes the look only once
 * the caller passes new items.
 */
import { Pressable, View } from "react-native";
import { defaultAppearance, fonts, shadowStyle, Text } from "./appearance";
import type { PhoneTabBarItem, SlotProps } from "./types";

type TabBarProps = SlotProps<"PhoneTabBar">;

/**
 * The outer padding leaves room around the strip for its shadow. At the minimum height of 68 the
 * strip gets 68 - 6 - 8 = 54.
 */
export function PhoneTabBar(ui: TabBarProps) {
  return (
    <View style={{ minHeight: 68, paddingTop: 6, paddingBottom: 8, paddingHorizontal: 20 }}>
      <View
        accessibilityRole="tablist"
        style={{
          flex: 1,
          flexDirection: "row",
          padding: 4,
          borderRadius: 999,
          backgroundColor: ui.colors.surfaceRaised,
          boxShadow: shadowStyle(ui, "float"),
        }}
      >
        {ui.items.map((item) => (
          <Tab key={item.id} ui={ui} item={item} />
        ))}
      </View>
    </View>
  );
}

/**
 * The background is chosen in order: pressed and enabled, then active, then transparent, so an
 * active tab also shows the press.
 */
function Tab(props: { ui: TabBarProps; item: PhoneTabBarItem }) {
  const { ui, item } = props;
  const { text } = ui.appearance ?? defaultAppearance;
  // Only the ids "chat" and "me" swap their icon while active. Other tabs keep `item.icon` and
  // show their state by colour and font alone.
  const icon =
    item.active && item.id === "chat" ? "chatbubbles" : item.active && item.id === "me" ? "person" : item.icon;
  // `|| undefined` keeps an empty badge from being announced as an empty value. The badge hangs
  // over the icon's top end corner, placed 11 into the 18 wide box and 7 above it. Its height is
  // fixed at 16, so its text turns font scaling off to stay inside.
  return (
    <Pressable
      accessibilityRole="tab"
      accessibilityLabel={item.label}
      aria-valuetext={item.badge || undefined}
      aria-selected={item.active}
      disabled={item.disabled}
      onPress={item.onPress}
      hitSlop={{ top: 6, bottom: 8 }}
      style={({ pressed }) => ({
        flex: 1,
        alignItems: "center",
        justifyContent: "center",
        gap: 3,
        borderRadius: 999,
        backgroundColor:
          pressed && !item.disabled ? ui.colors.hover : item.active ? ui.colors.accentSoft : "transparent",
      })}
    >
      <View style={{ width: 18, height: 18 }}>
        <ui.Icon name={icon} size={18} color={item.active ? ui.colors.accent : ui.colors.muted} />
        {item.badge ? (
          <View
            style={{
              position: "absolute",
              top: -7,
              start: 11,
              minWidth: 16,
              height: 16,
              paddingHorizontal: 3,
              borderRadius: 999,
              alignItems: "center",
              justifyContent: "center",
              backgroundColor: ui.colors.accentSolid,
            }}
          >
            <Text
              allowFontScaling={false}
              numberOfLines={1}
              style={{ color: ui.colors.onAccent, fontFamily: text.heading.fontFamily, fontSize: 9, lineHeight: 12 }}
            >
              {item.badge}
            </Text>
          </View>
        ) : null}
      </View>
      <Text
        numberOfLines={1}
        style={{
          color: item.active ? ui.colors.accent : ui.colors.secondary,
          fontFamily: item.active ? fonts.semibold : fonts.regular,
          fontSize: 11,
          lineHeight: 14,
        }}
      >
        {item.label}
      </Text>
    </Pressable>
  );
}
