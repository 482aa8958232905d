import { useFonts } from "expo-font";
import type { TextStyle } from "react-native";
import { Text } from "@/ui/kit";
// The whole face weighs 4 MB. This file holds the 3,755 most common characters; others fall back to the device's face.
import ZhiMangXing from "../../../../assets/fonts/ZhiMangXing-Common.ttf";

const CHINESE = /([\u2e80-\u9fff\uf900-\ufaff\uff00-\uffef]+)/;

type LetteringProps = { text: string; latin: string; chinese: TextStyle };

/**
 * Draws Chinese and Latin characters in different fonts: the Latin font has no Chinese characters, and the device's own
 * would look out of place beside it.
 */
export const Lettering = ({ text, latin, chinese }: LetteringProps) =>
  text.split(CHINESE).map((run, index) => (
    <Text key={index} allowFontScaling={false} style={index % 2 ? chinese : { fontFamily: latin }}>
      {run}
    </Text>
  ));

/** The user's own notes, in a handwriting font. */
export function Handwriting({ text }: { text: string }) {
  const [isLoaded] = useFonts({ ZhiMangXing });
  // Its characters are small for their size.
  const chinese = isLoaded ? { fontFamily: "ZhiMangXing", fontSize: 23 } : {};
  return <Lettering text={text} latin="Caveat_600SemiBold" chinese={chinese} />;
}
