/*
 * Draws the top of a phone page in one of two forms, chosen by `pageKind`. The page "phone-me"
 * gets no bar, just its accessory, while other pages get a NavigationBar with the logo, title and
 * accessory.
 */
import { View } from "react-native";
import { defaultAppearance, Text } from "./appearance";
import { NavigationBar } from "./Foundation";
import type { SlotProps } from "./types";

export function PhoneHeader(ui: SlotProps<"PhoneHeader">) {
  const { text } = ui.appearance ?? defaultAppearance;
  if (ui.pageKind === "phone-me") {
    // Without an accessory nothing is rendered, so no empty padded row is left behind.
    if (!ui.accessory) return null;
    return <View style={{ alignItems: "flex-end", paddingHorizontal: 20 }}>{ui.accessory}</View>;
  }
  // The title takes the free width and is cut to one line; the accessory's column keeps 52 even
  // when empty.
  return (
    <NavigationBar
      {...ui}
      barHeight={60}
      divider
      backgroundColor="transparent"
      content={
        <View style={{ flex: 1, flexDirection: "row", alignItems: "center", paddingStart: 20 }}>
          <ui.BrandLogo size={28} />
          <Text
            accessibilityRole="header"
            numberOfLines={1}
            style={{
              flex: 1,
              marginStart: 8,
              color: ui.colors.ink,
              fontFamily: text.heading.fontFamily,
              fontSize: 22,
              lineHeight: 30,
            }}
          >
            {ui.title}
          </Text>
          <View style={{ minWidth: 52, alignItems: "flex-start" }}>{ui.accessory}</View>
        </View>
      }
    />
  );
}
