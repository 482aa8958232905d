import { useChatFontSize } from "@/conversation/messages";
import { chatFontSizeScales } from "@/conversation/messages/markdown/fontSize";
import { SelectableMessageText } from "@/conversation/messages/selection";
import { useTheme } from "@/slots/theme";
import { brandNameFonts } from "@/ui/brand/brandFonts";
import { Text } from "@/ui/kit";
import { withoutMarkup } from "../storyMarks";

/** What is done rather than said stands between asterisks. Two of them in a row mean something else and stay. */
const NARRATION = /((?<!\*)\*[^*\n]+\*(?!\*))/;

type StoryTextProps = {
  text: string;
  /** More of the text is still to come. */
  arriving?: boolean;
  onPress?: () => void;
};

/** A message of a story, as it was written: nothing in it is a link or a heading. */
export function StoryText({ text, arriving, onPress }: StoryTextProps) {
  const { colors } = useTheme();
  const scale = chatFontSizeScales[useChatFontSize().level];
  return (
    <SelectableMessageText
      onPress={onPress}
      style={{ color: colors.ink, fontFamily: brandNameFonts.upright, fontSize: 17 * scale, lineHeight: 28 * scale }}
    >
      {withoutMarkup(text, arriving)
        .split(NARRATION)
        .map((part, place) =>
          place % 2 === 0 ? (
            part
          ) : (
            <Text key={place} style={{ color: colors.secondary, fontFamily: brandNameFonts.italic }}>
              {part.slice(1, -1)}
            </Text>
          ),
        )}
    </SelectableMessageText>
  );
}
