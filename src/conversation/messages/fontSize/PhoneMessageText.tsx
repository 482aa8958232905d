import { StyleSheet, type StyleProp, type TextStyle } from "react-native";
import { useTheme } from "@/slots/theme";
import { useBubbleTextColor } from "../bubble/bubbleTextColor";
import { chatFontSizeScales } from "../markdown/fontSize";
import { SelectableMessageText, type MessageSelectionAction } from "../selection";
import { useChatFontSize } from "./ChatFontSizeProvider";

type PhoneMessageTextProps = { text: string; style?: StyleProp<TextStyle>; actions?: MessageSelectionAction[] };

/** The plain text of a phone message, as large as the user reads chats. */
export function PhoneMessageText({ text, style, actions }: PhoneMessageTextProps) {
  const { colors } = useTheme();
  const scale = chatFontSizeScales[useChatFontSize().level];
  const bubbleColor = useBubbleTextColor();
  const { fontSize = 14, lineHeight = 21 } = StyleSheet.flatten(style) ?? {};
  return (
    <SelectableMessageText
      selectionActions={actions}
      style={[
        { fontFamily: "Geist_400Regular", color: colors.ink },
        style,
        { fontSize: fontSize * scale, lineHeight: lineHeight * scale },
        bubbleColor ? { color: bubbleColor } : undefined,
      ]}
    >
      {text}
    </SelectableMessageText>
  );
}
