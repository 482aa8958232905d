/*
 * Draws the phone's list of conversations: a heading line with title and count, then one row for
 * each item in the order given. PhoneList passes its whole `ui` down to Contact, which takes
 * colours and fonts from it and everything else from its item. Neither sorts, filters or counts,
 * so the caller has to supply items in display order and a count that fits them.
 */
import { Pressable, View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { defaultAppearance, Text } from "./appearance";
import { UnreadCount } from "./Foundation";
import type { PhoneListItem, SlotProps } from "./types";

type ListProps = SlotProps<"PhoneList">;

/**
 * Item ids serve as React keys, so they must be unique within the list. An empty `items` still
 * leaves the heading line in place.
 */
export function PhoneList(ui: ListProps) {
  const { text } = ui.appearance ?? defaultAppearance;
  return (
    <View>
      <View
        style={{
          flexDirection: "row",
          alignItems: "center",
          justifyContent: "space-between",
          gap: 12,
          minHeight: 36,
          paddingHorizontal: 20,
        }}
      >
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          style={{
            flexShrink: 1,
            color: ui.colors.secondary,
            fontFamily: text.body.fontFamily,
            fontSize: 12,
            lineHeight: 18,
          }}
        >
          {ui.title}
        </Text>
        <Text style={{ color: ui.colors.muted, fontFamily: text.body.fontFamily, fontSize: 11, lineHeight: 18 }}>
          {ui.count}
        </Text>
      </View>
      {ui.items.map((item) => (
        <Contact key={item.id} ui={ui} item={item} />
      ))}
    </View>
  );
}

/**
 * One row of the list. The avatar stands beside the Pressable rather than inside it, so a touch on
 * it doesn't trigger `item.open`. The Pressable carries the end padding itself, which lets its
 * touch area and pressed colour run to the row's edge.
 */
function Contact(props: { ui: ListProps; item: PhoneListItem }) {
  const { ui, item } = props;
  const { text } = ui.appearance ?? defaultAppearance;
  // Collects what the row shows besides the name, since the label replaces the inner texts for
  // screen readers. Unmuted items put `false` in the list, and `filter(Boolean)` drops it along
  // with empty strings. A preview "Tofu pushed it", time "08:22" and unread "3" become "Tofu
  // pushed it, 08:22, 3".
  const spoken = [item.preview, item.time, item.muted && item.muteLabel, item.unread].filter(Boolean).join(", ");
  // The line at the bottom starts at 74, which is 20 of padding, 10 of gap and an avatar 44 wide,
  // so it lines up with the name for avatars of that size. It lies over the Pressable and needs
  // `pointerEvents: "none"` to let touches through. The right column's minimum of 43 matches the
  // name and preview beside it: 21 + 4 + 18.
  return (
    <View
      style={{
        flexDirection: "row",
        alignItems: "center",
        gap: 10,
        minHeight: 74,
        paddingStart: 20,
        backgroundColor: item.pinned ? ui.colors.soft : undefined,
      }}
    >
      {item.avatar}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={item.open.label}
        // Screen readers read the label in place of the texts inside.
        aria-valuetext={spoken}
        disabled={item.open.disabled}
        onPress={item.open.onPress}
        style={({ pressed }) => ({
          flex: 1,
          flexDirection: "row",
          alignItems: "center",
          alignSelf: "stretch",
          gap: 10,
          paddingEnd: 20,
          paddingVertical: 6,
          backgroundColor: pressed && !item.open.disabled ? ui.colors.hover : undefined,
        })}
      >
        <View style={{ flex: 1, gap: 4 }}>
          <Text
            numberOfLines={1}
            style={{ color: ui.colors.ink, fontFamily: text.heading.fontFamily, fontSize: 15, lineHeight: 21 }}
          >
            {item.name}
          </Text>
          <Text
            numberOfLines={1}
            style={{ color: ui.colors.secondary, fontFamily: text.body.fontFamily, fontSize: 12, lineHeight: 18 }}
          >
            {item.preview}
          </Text>
        </View>
        <View style={{ minWidth: 42, minHeight: 43, alignItems: "flex-end", gap: 4, paddingTop: 2 }}>
          {item.time ? (
            <Text
              numberOfLines={1}
              style={{ color: ui.colors.muted, fontFamily: text.body.fontFamily, fontSize: 11, lineHeight: 16 }}
            >
              {item.time}
            </Text>
          ) : null}
          {item.muted ? (
            <View accessible accessibilityLabel={item.muteLabel}>
              <Svg width={14} height={14} viewBox="0 0 24 24">
                <Path
                  d="M10.2 20.5a2.1 2.1 0 0 0 3.6 0M18.4 13.2c-.5-1.4-.6-3-.6-4.7A5.8 5.8 0 0 0 9 3.5M6.3 7.2l-.1 1.3c0 6-2.5 8-2.5 8h12.6M3 3l18 18"
                  fill="none"
                  stroke={ui.colors.muted}
                  strokeWidth={2}
                  strokeLinecap="round"
                  strokeLinejoin="round"
                />
              </Svg>
            </View>
          ) : null}
          {item.unread ? (
            <UnreadCount colors={ui.colors} fontFamily={text.heading.fontFamily} count={item.unread} />
          ) : null}
        </View>
      </Pressable>
      <View
        style={{
          position: "absolute",
          start: 74,
          end: 20,
          bottom: 0,
          height: 1,
          backgroundColor: ui.colors.border,
          pointerEvents: "none",
        }}
      />
    </View>
  );
}
