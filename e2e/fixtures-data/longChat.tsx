import { memo } from "react";
import { StyleSheet, View } from "react-native";
import { useTheme } from "@/slots/theme";
import { Text } from "@/slots/theme/Text";

export type Line = { key: string; mine: boolean; text: string };

const WORDS = "the evening light falls on paper boats that drift along a slow green river while somebody hums".split(
  " ",
);

/** Line `n` of an endless chat, always the same: short and long ones, in paragraphs. */
function lineAt(n: number): Line {
  let seed = Math.imul(n + 1, 2654435761) >>> 0;
  const random = () => (seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0) / 2 ** 32;
  const words = Array.from(
    { length: 3 + Math.floor(random() ** 3 * 140) },
    () => WORDS[Math.floor(random() * WORDS.length)] + (random() < 0.04 ? "\n" : ""),
  );
  return { key: `line-${n}`, mine: n % 2 === 0, text: `${n}: ${words.join(" ")}` };
}

export const linesBetween = (from: number, to: number): Line[] =>
  Array.from({ length: to - from }, (_, index) => lineAt(from + index));

export const keyOf = (line: Line) => line.key;

const ChatLine = memo(function ChatLine({ line }: { line: Line }) {
  const { colors } = useTheme();
  return (
    <View testID={line.key} style={[styles.line, line.mine && styles.mine]}>
      <View style={[styles.face, { backgroundColor: colors.accentSoft }]} />
      <View style={[styles.bubble, { backgroundColor: line.mine ? colors.accentSoft : colors.soft }]}>
        {line.text.split("\n").map((paragraph, index) => (
          <Text key={index} style={[styles.text, { color: colors.ink }]}>
            {paragraph}
          </Text>
        ))}
      </View>
    </View>
  );
});

export const renderLine = ({ item }: { item: Line }) => <ChatLine line={item} />;

const styles = StyleSheet.create({
  line: { flexDirection: "row", gap: 8, paddingHorizontal: 16, paddingBottom: 16 },
  mine: { flexDirection: "row-reverse" },
  face: { width: 28, height: 28, borderRadius: 14 },
  bubble: { flexShrink: 1, borderRadius: 16, paddingHorizontal: 14, paddingVertical: 10, gap: 8 },
  text: { fontSize: 15, lineHeight: 22 },
});
