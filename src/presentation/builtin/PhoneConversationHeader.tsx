import { Pressable, Text, View } from "react-native";
import { fonts } from "./appearance";
import { IconButton, NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneConversationHeader(ui: SlotProps<"PhoneConversationHeader">) {
  const { colors } = ui;
  const nameAndModel = (
    <>
      <View style={{ flexShrink: 1 }}>
        <Text numberOfLines={1} style={{ color: colors.ink, fontFamily: fonts.medium, fontSize: 13, lineHeight: 16 }}>
          {ui.name}
        </Text>
        {ui.modelName ? (
          <Text
            numberOfLines={1}
            style={{ color: colors.secondary, fontFamily: fonts.medium, fontSize: 10.5, lineHeight: 14 }}
          >
            {ui.modelName}
          </Text>
        ) : null}
      </View>
      {ui.modelAction ? <ui.Icon name="chevron-down" size={15} color={colors.muted} /> : null}
    </>
  );
  return (
    <NavigationBar
      {...ui}
      compact
      divider
      content={
        <>
          <View style={{ width: 44 }}>
            <IconButton
              ui={ui}
              action={ui.back}
              Icon={ui.Icon}
              icon="chevron-left"
              size={44}
              iconSize={22}
              color={colors.secondary}
            />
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
            {ui.identityContent || ui.staticIdentity ? (
              <View style={{ flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 8 }}>
                {ui.identityContent ? null : ui.avatar}
                {ui.identityContent ?? (
                  <Text
                    numberOfLines={1}
                    style={{
                      flexShrink: 1,
                      color: colors.ink,
                      fontFamily: fonts.semibold,
                      fontSize: 15,
                      lineHeight: 20,
                    }}
                  >
                    {ui.name}
                  </Text>
                )}
              </View>
            ) : (
              <View style={{ flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 8, maxWidth: 210 }}>
                {ui.avatarAction ? (
                  <Pressable
                    accessibilityRole="button"
                    accessibilityLabel={ui.avatarAction.label}
                    disabled={ui.avatarAction.disabled}
                    onPress={ui.avatarAction.onPress}
                    hitSlop={{ top: 7, bottom: 7, left: 14 }}
                    style={({ pressed }) => ({ opacity: pressed ? 0.65 : 1 })}
                  >
                    {ui.avatar}
                  </Pressable>
                ) : (
                  ui.avatar
                )}
                {ui.modelAction ? (
                  <Pressable
                    accessibilityRole="button"
                    accessibilityLabel={ui.modelAction.label}
                    disabled={ui.modelAction.disabled}
                    onPress={ui.modelAction.onPress}
                    hitSlop={{ top: 7, bottom: 7, right: 14 }}
                    style={({ pressed }) => ({
                      flexDirection: "row",
                      alignItems: "center",
                      gap: 5,
                      flexShrink: 1,
                      opacity: pressed ? 0.65 : 1,
                    })}
                  >
                    {nameAndModel}
                  </Pressable>
                ) : (
                  nameAndModel
                )}
              </View>
            )}
          </View>
          <View style={{ minWidth: 44, flexShrink: 0, alignItems: "flex-end" }}>{ui.accessory}</View>
        </>
      }
    />
  );
}
