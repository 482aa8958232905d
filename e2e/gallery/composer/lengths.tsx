/*
 * Stacks composers with ever longer drafts in one scroll view: two, five and ten lines, then one
 * very long text that has no line breaks and can only wrap.
 */
import { ScrollView } from "react-native";
import { PresentationScope } from "@/slots/seam";
import { useTheme } from "@/slots/theme";
import { StagedComposer } from "../../fixtures-data/composer";

const lines = (count: number) =>
  Array.from({ length: count }, (_, line) => `Line ${line + 1} of a longer thought`).join("\n");

/** The composer grows with the text, up to a quarter of the window. */
export default function Lengths() {
  const { colors } = useTheme();
  return (
    <PresentationScope>
      <ScrollView style={{ backgroundColor: colors.surface }} contentContainerStyle={{ paddingVertical: 12 }}>
        <StagedComposer draft={lines(2)} />
        <StagedComposer draft={lines(5)} />
        <StagedComposer draft={lines(10)} />
        <StagedComposer draft={"長い話 ".repeat(1250)} />
      </ScrollView>
    </PresentationScope>
  );
}
