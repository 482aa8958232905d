/*
 * Renders one chat message, right-aligned for the user and left-aligned for any other role. The
 * body is built first and wrapped in Bubble, then placed among attachments, actions and time in an
 * order that depends on the role. Several parts come in two forms: raw data that is styled here,
 * or a finished element from the host that is used when the data is absent. The helpers take the
 * same props as the message itself, so role and compact lead to matching choices throughout.
 */
import { cloneElement } from "react";
import { Pressable, View } from "react-native";
import { fonts, Text } from "./appearance";
import { Bubble, bubbleContentStyle, bubbleTextStyle } from "./Bubble";
import type { MessageActionItem, SlotProps } from "./types";

type MessageProps = SlotProps<"Message">;

export function Message(ui: MessageProps) {
  const fromUser = ui.role === "user";
  const content = (
    <Bubble ui={ui} role={ui.role} framed={ui.customBubble}>
      <Content {...ui} />
    </Bubble>
  );
  // An empty actionItems array still counts as present: Actions then renders nothing, and the
  // host's ready-made ui.actions is not used as a substitute. That element appears when either
  // Icon or actionItems is missing.
  const actions = ui.Icon && ui.actionItems ? <Actions {...ui} /> : ui.actions;

  if (fromUser) {
    const row = (
      <>
        <View style={{ maxWidth: ui.compact ? "83%" : "82%", flexShrink: 1, alignItems: "flex-end", gap: 4 }}>
          <View style={{ maxWidth: "100%", alignItems: "flex-end", gap: 12 }}>
            {ui.attachments}
            {content}
          </View>
          {actions}
          <Time {...ui} />
        </View>
        {ui.avatar}
      </>
    );
    // Without a custom bubble the column and avatar are returned as a bare fragment, so the parent
    // must supply the row layout and the end alignment. With one, the row is created here.
    if (!ui.customBubble) return row;
    return (
      <View style={{ flexDirection: "row", alignItems: "flex-start", justifyContent: "flex-end", gap: 8 }}>{row}</View>
    );
  }

  return (
    <View>
      {ui.showAvatar ? (
        <View style={{ flexDirection: "row", alignItems: "center", gap: 8, marginBottom: ui.compact ? 9 : 8 }}>
          {ui.avatar}
          <Identity {...ui} />
        </View>
      ) : null}
      <View style={{ maxWidth: "100%", gap: 6 }}>
        {ui.details}
        {ui.attachments}
        <View style={{ alignItems: "flex-start" }}>{content}</View>
        {actions}
        <Time {...ui} />
      </View>
    </View>
  );
}

/**
 * Picks the richest body available: the host's bubble element refilled with new children, then the
 * plain body with padding, then the body untouched.
 */
function Content(ui: MessageProps) {
  // A custom bubble needs its own text style, so the markdown element is cloned with just
  // styles.body replaced. Its other style entries are copied over and survive.
  const text =
    ui.customBubble && ui.markdown
      ? cloneElement(ui.markdown, { styles: { ...ui.markdown.props.styles, body: bubbleTextStyle(ui) } })
      : ui.markdown;
  if (ui.bubble && (text || ui.bodyAccessory)) {
    // Children passed to cloneElement replace the ones the bubble had, with the accessory placed
    // before the text. An undefined config leaves the bubble's own style alone, whereas
    // bubbleContentStyle replaces it entirely.
    return cloneElement(ui.bubble, ui.customBubble ? { style: bubbleContentStyle } : undefined, ui.bodyAccessory, text);
  }
  if (ui.customBubble && ui.body) return <View style={bubbleContentStyle}>{ui.body}</View>;
  return ui.body;
}

/**
 * In a tight row the model name shrinks at twice the rate of the sender's name. If both are
 * equally wide and 90 too much in total, the name gives up 30 and the model name 60.
 */
function Identity(ui: MessageProps) {
  if (!ui.sender) return ui.identity;
  return (
    <View style={{ flex: 1, flexDirection: "row", alignItems: "center", gap: 6 }}>
      <Text
        numberOfLines={1}
        style={{
          flexShrink: 1,
          color: ui.colors.secondary,
          fontFamily: ui.compact ? fonts.semibold : fonts.medium,
          fontSize: ui.compact ? 13 : 12,
          lineHeight: 18,
        }}
      >
        {ui.sender.name}
      </Text>
      {ui.sender.modelName ? (
        <Text
          numberOfLines={1}
          style={{ flexShrink: 2, color: ui.colors.muted, fontFamily: fonts.regular, fontSize: 10, lineHeight: 16 }}
        >
          {ui.sender.modelName}
        </Text>
      ) : null}
      {ui.sender.badge}
    </View>
  );
}

function Time(ui: MessageProps) {
  // Undefined means the host did not supply text, so its own time element is used. An empty string
  // means no time at all, which is why the two checks are separate and in this order.
  if (ui.timeText === undefined) return ui.time;
  if (!ui.timeText) return null;
  return (
    <Text
      style={{
        color: ui.colors.muted,
        fontFamily: fonts.regular,
        fontSize: 9,
        lineHeight: 13,
        textAlign: ui.role === "user" ? "right" : "left",
      }}
    >
      {ui.timeText}
    </Text>
  );
}

function Actions(ui: MessageProps) {
  const fromUser = ui.role === "user";
  const small = ui.compact && !fromUser;
  if (!ui.actionItems?.length) return null;
  return (
    <View
      style={{
        flexDirection: "row",
        alignItems: "center",
        alignSelf: fromUser ? "flex-end" : "flex-start",
        gap: fromUser ? 8 : small ? 15 : 16,
        height: small ? 16 : 28,
        // The icons, not their touch targets, stand flush with the text.
        marginHorizontal: small ? 0 : -6,
      }}
    >
      {ui.actionItems.map((item) => (
        <Action key={item.id} ui={ui} item={item} />
      ))}
    </View>
  );
}

/**
 * Icons that use the 16-point box in compact messages not sent by the user. Any other icon keeps
 * the 28-point box there.
 */
const smallIcons = ["copy", "check", "refresh-cw"];

/**
 * Slop and gap are tuned together: in user messages 4 on each facing side adds up to the gap of 8,
 * so neighbouring touch areas meet without overlapping. Vertically, 28 + 8 + 8 gives a 44-point
 * target.
 */
function Action(props: { ui: MessageProps; item: MessageActionItem }) {
  const { ui, item } = props;
  const fromUser = ui.role === "user";
  const small = ui.compact && !fromUser && smallIcons.includes(item.icon);
  // A disabled item may still yield undefined here, in which case the icon keeps its own colour
  // and the 0.4 opacity marks it as off. A disabled refresh-cw is exempt from that fade and relies
  // on this colour instead.
  const off = item.disabled && (fromUser ? ui.colors.muted : item.icon === "refresh-cw" ? ui.colors.border : undefined);
  if (!ui.Icon) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={item.label}
      disabled={item.disabled}
      onPress={item.onPress}
      hitSlop={{ top: 8, bottom: 8, left: fromUser ? 4 : 7, right: fromUser ? 4 : 7 }}
      style={({ pressed }) => ({
        width: small ? 16 : 28,
        height: small ? 16 : 28,
        borderRadius: small ? 0 : 14,
        alignItems: "center",
        justifyContent: "center",
        opacity: pressed ? 0.5 : item.disabled && item.icon !== "refresh-cw" ? 0.4 : 1,
      })}
    >
      <ui.Icon
        name={item.icon}
        size={fromUser || small || item.icon === "bookmark" ? 16 : 15}
        color={off || item.color || ui.colors.muted}
      />
    </Pressable>
  );
}
