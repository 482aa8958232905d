import { useLocalSearchParams } from "expo-router";
import { ScrollView, Text, View } from "react-native";
import type { PresentationSlotName } from "@/slots/builtin/types";
import { Presentation, PresentationScope, usePresentationEnvironment } from "@/slots/seam";
import { slotStates } from "../../fixtures-data/slotStates";

/** Slots that draw to the edges of the screen. */
const wide: PresentationSlotName[] = [
  "Background",
  "Header",
  "NavigationBar",
  "Composer",
  "Drawer",
  "PhoneList",
  "PhoneHeader",
  "PhoneTabBar",
  "PhoneProfile",
  "PhoneConversationHeader",
  "PhoneComposer",
  "PhonePanel",
];
const heights: { [Name in PresentationSlotName]?: number } = { Background: 260, Drawer: 760 };
const widths: { [Name in PresentationSlotName]?: number } = { Drawer: 324, Menu: 286, PhonePanelItem: 88 };

/** Every state of one slot, under each other. */
export default function SlotPage() {
  const { slot } = useLocalSearchParams<{ slot: PresentationSlotName }>();
  return (
    <PresentationScope pageKind={slot === "PhoneHeader" ? "phone-list" : "chat"}>
      <States slot={slot} />
    </PresentationScope>
  );
}

function States({ slot }: { slot: PresentationSlotName }) {
  const ui = usePresentationEnvironment();
  return (
    <ScrollView
      style={{ flex: 1, backgroundColor: ui.colors.surface }}
      contentContainerStyle={{ gap: 24, paddingVertical: 20 }}
    >
      {Object.entries(slotStates(ui)[slot]).map(([state, data]) => (
        <View key={state} style={{ gap: 8 }}>
          <Text style={[ui.appearance.text.caption, { paddingHorizontal: 20, color: ui.colors.muted }]}>{state}</Text>
          <View
            style={{
              width: widths[slot] ? widths[slot] + 40 : undefined,
              height: heights[slot],
              paddingHorizontal: wide.includes(slot) ? 0 : 20,
            }}
          >
            {"customBubble" in data && slot === "Message" && data.role === "user" && !data.customBubble ? (
              <View style={{ flexDirection: "row", justifyContent: "flex-end", gap: 8 }}>
                <Presentation name={slot} data={data} />
              </View>
            ) : (
              <Presentation name={slot} data={data} />
            )}
          </View>
        </View>
      ))}
    </ScrollView>
  );
}
