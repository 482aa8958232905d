/*
 * Stages several composers in a column at the bottom of the page: one with a single file, one with
 * two, one with five, and one with its menu open.
 */
import { View } from "react-native";
import { PresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { attachments, StagedComposer } from "../../fixtures-data/composer";

const { harbour, ridge, garden, letter, notes } = attachments;

/** Attachments that wait for the next message, and the menu that adds more. */
export default function Attachments() {
  const { colors } = useTheme();
  // The empty view sets the last composer apart: 16 of gap, 120 of height and 16 of gap make 152
  // points.
  return (
    <PresentationScope>
      <View style={{ flex: 1, justifyContent: "flex-end", gap: 16, backgroundColor: colors.surface }}>
        <StagedComposer draft="" staged={[letter]} />
        <StagedComposer draft="Which one for the wall?" staged={[harbour, ridge]} />
        <StagedComposer draft="All of them" staged={[notes, harbour, ridge, garden, letter]} />
        <View style={{ height: 120 }} />
        <StagedComposer draft="Look at this" menuOpen />
      </View>
    </PresentationScope>
  );
}
