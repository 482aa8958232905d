import { Pressable, View } from "react-native";
import { fonts, shadowStyle, Text } from "./appearance";
import { IconButton, IdentityPart, NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

export function Header(ui: SlotProps<"Header">) {
  const labelFont = ui.appearance?.text.label.fontFamily ?? fonts.medium;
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
          <View
            style={{
              flex: 1,
              flexDirection: "row",
              alignItems: "center",
              justifyContent: "center",
              paddingHorizontal: 8,
            }}
          >
            {ui.staticIdentity || ui.identityContent ? (
              <View style={{ flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 8 }}>
                {ui.identityContent ? null : ui.avatar}
                {ui.identityContent ?? (
                  <Text
                    numberOfLines={1}
                    style={{
                      flexShrink: 1,
                      color: ui.colors.ink,
                      fontFamily: ui.appearance?.text.heading.fontFamily ?? fonts.semibold,
                      fontSize: 15,
                      lineHeight: 21,
                    }}
                  >
                    {ui.name}
                  </Text>
                )}
              </View>
            ) : (
              <View
                style={{
                  flexDirection: "row",
                  alignItems: "center",
                  flexShrink: 1,
                  gap: 8,
                  maxWidth: 210,
                  minHeight: 44,
                  paddingStart: 7,
                  paddingEnd: ui.modelAction ? 11 : 15,
                  borderRadius: 999,
                  backgroundColor: ui.colors.surfaceRaised,
                  boxShadow: shadowStyle(ui, "card"),
                }}
              >
                <IdentityPart action={ui.avatarAction} hitSlop={{ top: 7, bottom: 7, left: 7 }}>
                  {ui.avatar}
                </IdentityPart>
                <IdentityPart
                  action={ui.modelAction}
                  hitSlop={{ top: 6, bottom: 6, right: 11 }}
                  style={{ flexDirection: "row", alignItems: "center", gap: 5, flexShrink: 1 }}
                >
                  <View style={{ flexShrink: 1 }}>
                    <Text
                      numberOfLines={1}
                      style={{ color: ui.colors.ink, fontFamily: labelFont, fontSize: 13, lineHeight: 17 }}
                    >
                      {ui.name}
                    </Text>
                    {ui.modelName ? (
                      <Text
                        numberOfLines={1}
                        style={{ color: ui.colors.secondary, fontFamily: labelFont, fontSize: 10.5, lineHeight: 14 }}
                      >
                        {ui.memoryLabel ? <Text style={{ color: ui.memoryColor }}>{ui.memoryLabel}</Text> : null}
                        {ui.memoryLabel ? " · " : null}
                        {ui.modelName}
                      </Text>
                    ) : null}
                  </View>
                  {ui.modelAction ? <ui.Icon name="chevron-down" size={15} color={ui.colors.muted} /> : null}
                </IdentityPart>
              </View>
            )}
          </View>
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
