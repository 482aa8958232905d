import { View } from "react-native";
import { fonts, Text } from "./appearance";
import { IconButton, IdentityPart, NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneConversationHeader(ui: SlotProps<"PhoneConversationHeader">) {
  const { colors } = ui;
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
                <IdentityPart action={ui.avatarAction} hitSlop={{ top: 7, bottom: 7, left: 14 }}>
                  {ui.avatar}
                </IdentityPart>
                <IdentityPart
                  action={ui.modelAction}
                  hitSlop={{ top: 7, bottom: 7, right: 14 }}
                  style={{ flexDirection: "row", alignItems: "center", gap: 5, flexShrink: 1 }}
                >
                  <View style={{ flexShrink: 1 }}>
                    <Text
                      numberOfLines={1}
                      style={{ color: colors.ink, fontFamily: fonts.medium, fontSize: 13, lineHeight: 16 }}
                    >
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
                </IdentityPart>
              </View>
            )}
          </View>
          <View style={{ minWidth: 44, flexShrink: 0, alignItems: "flex-end" }}>{ui.accessory}</View>
        </>
      }
    />
  );
}
