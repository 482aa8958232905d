import { Link } from "expo-router";
import { ScrollView } from "react-native";
import { usePresentationEnvironment } from "@/slots/seam";
import { slotStates } from "../../fixtures-data/slotStates";

const pages = ["chat", "drawer", "product", "phone", "conversation", "me"];

export default function Slots() {
  const ui = usePresentationEnvironment();
  const style = { ...ui.appearance.text.label, color: ui.colors.accent, paddingVertical: 6 };
  return (
    <ScrollView style={{ flex: 1, backgroundColor: ui.colors.surface }} contentContainerStyle={{ padding: 20 }}>
      {pages.map((page) => (
        <Link key={page} href={`/slots/page/${page}`} style={style}>
          Page: {page}
        </Link>
      ))}
      {Object.keys(slotStates(ui)).map((slot) => (
        <Link key={slot} href={`/slots/${slot}`} style={style}>
          {slot}
        </Link>
      ))}
    </ScrollView>
  );
}
