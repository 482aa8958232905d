/*
 * Draws the phone's profile page: the account on top, the entries in captioned groups, and the
 * button that switches modes at the end. Groups aren't nested in the data; they are derived while
 * rendering from the flat `items` list and its `first` flags. PhoneProfile finds where each group
 * starts, `belongsTo` picks the members, and Entry draws each one as a ListRow.
 */
import { View } from "react-native";
import { defaultAppearance, fonts, Text } from "./appearance";
import { Button, ListRow, Surface } from "./Foundation";
import type { PhoneProfileItem, SlotProps } from "./types";

type ProfileProps = SlotProps<"PhoneProfile">;

/**
 * The outer loop opens a group at index 0, flagged or not, and at each later entry with `first`
 * set. With A, B, C, D and only C flagged, groups start at 0 and 2. For start 0, B belongs, but C
 * doesn't because the slice after A now holds a flagged entry. The caption comes from the group's
 * opening entry, so `group` on the others isn't read. Order matters: entries of one group must be
 * adjacent.
 */
export function PhoneProfile(ui: ProfileProps) {
  const { text, spacing } = ui.appearance ?? defaultAppearance;
  return (
    <View style={{ paddingTop: 14, paddingBottom: 20, paddingHorizontal: spacing.page }}>
      {ui.account}
      {ui.items.map((first, start) =>
        start > 0 && !first.first ? null : (
          <View key={first.id}>
            <Text
              accessibilityRole="header"
              style={[text.caption, { marginTop: spacing.section, marginBottom: 8, color: ui.colors.muted }]}
            >
              {first.group}
            </Text>
            <Surface {...ui} variant="group" style={{ paddingHorizontal: 16 }}>
              {ui.items.map((item, index) =>
                belongsTo(ui.items, start, index) ? (
                  <View key={item.id}>
                    {index > start ? <View style={{ height: 1, backgroundColor: ui.colors.border }} /> : null}
                    <Entry ui={ui} item={item} />
                  </View>
                ) : null,
              )}
            </Surface>
          </View>
        ),
      )}
      <View style={{ marginTop: spacing.section }}>
        <Button
          {...ui}
          variant="secondary"
          label={ui.switchMode.label}
          action={{
            accessibilityRole: "button",
            accessibilityLabel: ui.switchMode.label,
            disabled: ui.switchMode.disabled,
            onPress: ui.switchMode.onPress,
          }}
        >
          {ui.switchModeContent}
        </Button>
      </View>
    </View>
  );
}

/** Whether the entry at `index` belongs to the group that begins at `start`. */
const belongsTo = (items: PhoneProfileItem[], start: number, index: number) =>
  index >= start && !items.slice(start + 1, index + 1).some((item) => item.first);

/**
 * Draws one entry as a ListRow. The badge is added to the spoken label, so "Inbox" with badge "2"
 * is read as "Inbox, 2", while an empty badge leaves the label alone and draws no pill. `notice`
 * comes after the chevron.
 */
function Entry(props: { ui: ProfileProps; item: PhoneProfileItem }) {
  const { ui, item } = props;
  return (
    <ListRow
      {...ui}
      title={item.label}
      icon={item.icon}
      action={{
        accessibilityRole: "button",
        accessibilityLabel: item.badge ? `${item.label}, ${item.badge}` : item.label,
        disabled: item.disabled,
        onPress: item.onPress,
      }}
      trailing={
        <>
          {item.badge ? (
            <View
              style={{
                minWidth: 22,
                paddingHorizontal: 7,
                paddingVertical: 2,
                borderRadius: 999,
                alignItems: "center",
                backgroundColor: ui.colors.accentSolid,
              }}
            >
              <Text style={{ color: ui.colors.onAccent, fontFamily: fonts.medium, fontSize: 12, lineHeight: 18 }}>
                {item.badge}
              </Text>
            </View>
          ) : null}
          <ui.Icon name="chevron-right" size={16} color={ui.colors.muted} />
          {item.notice}
        </>
      }
    />
  );
}
