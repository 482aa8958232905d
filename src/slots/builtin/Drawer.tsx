/*
 * Lays out a side menu from top to bottom: a header, the entries, the chat history and the account
 * row. The history scrolls and takes the height that the other parts leave. What is shown and what
 * a press does come in through `ui`, which `Drawer` hands on whole to `Entry` and `Chat`. No state
 * is kept here, so a selected chat or an open menu shows only when the caller marks it in the
 * history item.
 */
import type { ReactNode } from "react";
import { Pressable, ScrollView, View, type ViewStyle } from "react-native";
import Svg, { Path } from "react-native-svg";
import { fonts, Text } from "./appearance";
import { UnreadCount } from "./Foundation";
import type { DrawerHistoryItem, PresentationPressProps, SlotProps } from "./types";

type DrawerProps = SlotProps<"Drawer">;

/**
 * The history is a flat list, and a heading is drawn wherever an item's group differs from the one
 * before. The groups A, A, B give two headings, above the first and the third item; A, B, A would
 * give three, with A twice. So the items of a group must arrive side by side. The first item is
 * compared with undefined, so it gets its heading if it has a group. The ids serve as list keys
 * and must be unique.
 */
export function Drawer(ui: DrawerProps) {
  const { colors, labels } = ui;
  // Keeps the icons of the entries at one size and colour. The memory entry draws its own path and
  // repeats both values, so a change here has to be made there too.
  const icon = (name: string) => <ui.Icon name={name} size={19} color={colors.secondary} />;
  // In the buttons below, the caller's props are spread after the role and before the style: they
  // can replace the role but not the layout. `phoneEntry`, `theaterEntry` and `skinStudio` may be
  // missing, so they are tested before `Entry` reads their `onPress`. An unread count of 0 draws
  // no badge. The line above the import rows appears if at least one of the two is there.
  return (
    <View style={{ flex: 1, paddingTop: 8, paddingHorizontal: 12 }}>
      <View style={{ flexDirection: "row", alignItems: "center", gap: 8, minHeight: 44, marginBottom: 12 }}>
        {ui.logo}
        <Pressable
          accessibilityRole="button"
          {...ui.selectBeing}
          style={{ flex: 1, flexDirection: "row", alignItems: "center", gap: 8, minHeight: 44 }}
        >
          {ui.beingAvatar}
          <Text
            numberOfLines={1}
            style={{ flexShrink: 1, color: colors.ink, fontFamily: fonts.semibold, fontSize: 14, lineHeight: 20 }}
          >
            {ui.beingName}
          </Text>
          <ui.Icon name="chevron-down" size={16} color={colors.muted} />
        </Pressable>
        <Pressable
          accessibilityRole="button"
          {...ui.close}
          hitSlop={{ top: 2, bottom: 2, right: 8 }}
          style={{ width: 40, height: 40, alignItems: "center", justifyContent: "center" }}
        >
          <ui.Icon name="sidebar" size={20} color={colors.secondary} />
        </Pressable>
      </View>

      <Pressable
        accessibilityRole="button"
        {...ui.newChat}
        style={[
          entryFrame,
          { marginBottom: 6, borderWidth: 1, borderColor: colors.border, backgroundColor: colors.surfaceRaised },
        ]}
      >
        <ui.Icon name="edit" size={18} color={colors.ink} />
        <Text style={{ flex: 1, color: colors.ink, fontFamily: fonts.medium, fontSize: 14, lineHeight: 20 }}>
          {labels.newChat}
        </Text>
      </Pressable>

      <Entry
        ui={ui}
        action={ui.memoryEntry}
        label={labels.memory}
        icon={
          <Svg width={19} height={19} viewBox="0 0 24 24">
            <Path
              d="M12 20.2C7.3 16.5 3.2 13.2 3.2 8.9a4.7 4.7 0 0 1 8.8-2.3 4.7 4.7 0 0 1 8.8 2.3c0 4.3-4.1 7.6-8.8 11.3Z"
              fill="none"
              stroke={colors.secondary}
              strokeWidth={1.65}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
        }
      />
      <Entry ui={ui} action={ui.search} label={labels.search} icon={icon("search")} />
      {ui.phoneEntry ? (
        <Entry ui={ui} action={ui.phoneEntry} label={labels.phone} icon={icon("smartphone")}>
          {ui.phoneUnread ? <UnreadCount colors={colors} fontFamily={fonts.semibold} count={ui.phoneUnread} /> : null}
        </Entry>
      ) : null}
      {ui.theaterEntry ? (
        <Entry ui={ui} action={ui.theaterEntry} label={labels.theater} icon={icon("book-open")} />
      ) : null}
      {ui.skinStudio ? (
        <Entry ui={ui} action={ui.skinStudio} label={labels.studio} icon={icon("layout")}>
          {ui.skinNotice}
        </Entry>
      ) : null}
      {ui.survey}

      <ScrollView
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        style={{ flex: 1, marginTop: 14 }}
        contentContainerStyle={{ paddingBottom: 12 }}
      >
        {ui.history.map((item, index) => (
          <View key={item.id}>
            {item.group === ui.history[index - 1]?.group ? null : (
              <Text
                accessibilityRole="header"
                style={{
                  marginTop: index === 0 ? 0 : 12,
                  marginBottom: 4,
                  paddingHorizontal: 12,
                  color: colors.muted,
                  fontFamily: fonts.medium,
                  fontSize: 11,
                  lineHeight: 18,
                }}
              >
                {item.group}
              </Text>
            )}
            <Chat ui={ui} item={item} />
          </View>
        ))}
      </ScrollView>

      {ui.import.onPress || ui.legacyImport ? (
        <View style={{ height: 1, marginBottom: 4, backgroundColor: colors.border }} />
      ) : null}
      {ui.import.onPress ? (
        <Pressable accessibilityRole="button" {...ui.import} style={entryFrame}>
          {icon("download")}
          <Text style={{ flex: 1, color: colors.ink, fontFamily: fonts.medium, fontSize: 13, lineHeight: 19 }}>
            {labels.import}
          </Text>
        </Pressable>
      ) : null}
      {ui.legacyImport}
      <Pressable
        accessibilityRole="button"
        {...ui.account}
        style={{
          flexDirection: "row",
          alignItems: "center",
          gap: 12,
          minHeight: 58,
          marginTop: 4,
          paddingHorizontal: 4,
          paddingVertical: 8,
          borderRadius: 8,
        }}
      >
        <View style={{ position: "absolute", top: 0, left: 0, right: 0, height: 1, backgroundColor: colors.border }} />
        {ui.accountAvatar}
        <Text
          numberOfLines={1}
          style={{ flex: 1, color: colors.ink, fontFamily: fonts.medium, fontSize: 14, lineHeight: 20 }}
        >
          {ui.accountLabel}
        </Text>
        <ui.Icon name={ui.accountExpanded ? "chevron-down" : "chevron-up"} size={18} color={colors.secondary} />
      </Pressable>
    </View>
  );
}

/**
 * Shared by the new chat button, the entries, the import row and the chats. Although it stands
 * below `Drawer`, it is ready in time, because it is read when a component renders and not while
 * the module loads. Where a row needs other values, they come later in the style array and win.
 */
const entryFrame: ViewStyle = {
  flexDirection: "row",
  alignItems: "center",
  gap: 12,
  minHeight: 44,
  paddingHorizontal: 12,
  paddingVertical: 6,
  borderRadius: 12,
};

/** An entry that leads to a part of the app. Without `onPress` it isn't drawn. */
function Entry(props: {
  ui: DrawerProps;
  /**
   * Spread onto the button whole, so labels and a disabled state given here take effect too.
   */
  action: PresentationPressProps;
  icon: ReactNode;
  label: string;
  /**
   * Stands between the label and the chevron, such as an unread count.
   */
  children?: ReactNode;
}) {
  const { colors } = props.ui;
  if (!props.action.onPress) return null;
  return (
    <Pressable
      accessibilityRole="button"
      {...props.action}
      style={({ pressed }) => [entryFrame, { backgroundColor: pressed ? colors.hover : undefined }]}
    >
      {props.icon}
      <Text style={{ flex: 1, color: colors.ink, fontFamily: fonts.medium, fontSize: 13, lineHeight: 19 }}>
        {props.label}
      </Text>
      {props.children}
      <props.ui.Icon name="chevron-right" size={16} color={colors.muted} />
    </Pressable>
  );
}

/**
 * The row and its menu button are siblings, not nested, so a press on the button doesn't open the
 * chat as well. The button lies over the end of the row: 32 wide and 6 from the edge, it takes 38
 * points. The row's end padding of 46 therefore leaves 8 points between its content and the
 * button, of which the button's hit slop uses 4.
 */
function Chat(props: { ui: DrawerProps; item: DrawerHistoryItem }) {
  const { ui, item } = props;
  const { colors } = ui;
  // A press or an open menu is tested before `selected`, so the selected chat shows the hover
  // colour while its menu is open. `failed` only colours the status badge; without a status text
  // it changes nothing.
  return (
    <View style={{ justifyContent: "center" }}>
      <Pressable
        accessibilityRole="button"
        {...item.open}
        style={({ pressed }) => [
          entryFrame,
          {
            gap: 8,
            paddingVertical: 4,
            paddingEnd: 46,
            backgroundColor: pressed || item.menuOpen ? colors.hover : item.selected ? colors.soft : undefined,
          },
        ]}
      >
        {item.unread ? (
          <View
            accessible
            accessibilityLabel={ui.labels.unread}
            style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors.accentSolid }}
          />
        ) : null}
        <Text
          numberOfLines={1}
          style={{
            flex: 1,
            color: colors.ink,
            fontFamily: item.unread ? fonts.semibold : fonts.regular,
            fontSize: 13,
            lineHeight: 19,
          }}
        >
          {item.label}
        </Text>
        {item.status ? (
          <Text
            style={{
              overflow: "hidden",
              paddingHorizontal: 8,
              paddingVertical: 2,
              borderRadius: 999,
              color: item.failed ? colors.danger : colors.muted,
              backgroundColor: item.failed ? colors.dangerSoft : colors.soft,
              fontFamily: fonts.medium,
              fontSize: 10,
              lineHeight: 14,
            }}
          >
            {item.status}
          </Text>
        ) : null}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        {...item.menu}
        hitSlop={{ top: 6, bottom: 6, left: 4, right: 6 }}
        style={{
          position: "absolute",
          end: 6,
          width: 32,
          height: 32,
          alignItems: "center",
          justifyContent: "center",
        }}
      >
        <ui.Icon name="more-horizontal" size={17} color={colors.secondary} />
      </Pressable>
    </View>
  );
}
