/*
 * Lays out a conversation's top bar as three columns inside NavigationBar: the back button, the
 * identity and the accessory.
 */
import { View } from "react-native";
import { fonts } from "./appearance";
import { HeaderIdentity, IconButton, NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneConversationHeader(ui: SlotProps<"PhoneConversationHeader">) {
  const { colors } = ui;
  // The left column is 44 wide and the right one at least 44, so the identity has equal margins
  // until the accessory outgrows that. `ui` is spread first so that the props after it win.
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
          <HeaderIdentity ui={ui} titleFont={fonts.semibold} labelFont={fonts.medium} />
          <View style={{ minWidth: 44, flexShrink: 0, alignItems: "flex-end" }}>{ui.accessory}</View>
        </>
      }
    />
  );
}
