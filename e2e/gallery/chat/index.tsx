/*
 * Lists one link for each key of `chatScreens`. The `[screen]` route looks its state up in the
 * same record, so a new entry gets its link here without a change and no link leads to an unknown
 * name.
 */
import { Link } from "expo-router";
import { ScrollView } from "react-native";
import { usePresentationEnvironment } from "@/slots/seam";
import { chatScreens } from "../../fixtures-data/chatScreens";

export default function ChatScreens() {
  const ui = usePresentationEnvironment();
  const style = { ...ui.appearance.text.label, color: ui.colors.accent, paddingVertical: 6 };
  return (
    <ScrollView style={{ flex: 1, backgroundColor: ui.colors.surface }} contentContainerStyle={{ padding: 20 }}>
      {Object.keys(chatScreens).map((name) => (
        <Link key={name} href={`/chat/${name}`} style={style}>
          {name}
        </Link>
      ))}
    </ScrollView>
  );
}
