/*
 * Draws a sample chat over a picture and registers that picture as the chat background, so a
 * blurring bubble can show what lies behind it. The background component draws the image and scrim
 * and describes the same layer to the surface provider, which has to enclose both it and the
 * bubble.
 */
import { useEffect } from "react";
import { Image, StyleSheet, View } from "react-native";
import Animated, { useAnimatedRef } from "react-native-reanimated";
import { BubbleSurface, MessageMarkdown } from "@/conversation/messages";
import { useTheme } from "@/slots/theme";
import { ChatSurfaceProvider, useChatBackground, type ChatBackgroundLayer } from "@/ui/surface";
import { aPicture } from "../../fixtures-data/pictures";
import { SampleConversation } from "../../sampleMessages";

/**
 * Created once at module level, so the drawn image and the registered layer share one object.
 */
const source = { uri: aPicture(390, 844) };
/**
 * Used for the drawn image as well as for the registered layer; if the two differed, the blur
 * would not line up with the picture.
 */
const place = { left: 0, top: 0, width: 390, height: 844 };

function Background() {
  const ref = useAnimatedRef<View>();
  const { setBackground } = useChatBackground();
  const { mediaScrim } = useTheme().colors;
  // Runs after mounting, when the ref is attached, and again when the theme's scrim colour
  // changes, so the registered overlay matches the one drawn below.
  useEffect(() => {
    setBackground({
      ...place,
      ref: ref as unknown as ChatBackgroundLayer["ref"],
      source,
      imageKey: "sample",
      imageWidth: place.width,
      imageHeight: place.height,
      overlayColor: mediaScrim,
    });
  }, [ref, setBackground, mediaScrim]);
  return (
    <Animated.View ref={ref} style={StyleSheet.absoluteFill}>
      <Image source={source} style={{ position: "absolute", ...place }} />
      <View style={[StyleSheet.absoluteFill, { backgroundColor: mediaScrim }]} />
    </Animated.View>
  );
}

/** A chat over a picture; the last bubble blurs it. */
export default function BackgroundPicture() {
  return (
    <ChatSurfaceProvider enabled>
      <SampleConversation
        background={<Background />}
        messages={[
          { role: "user", text: "Is this the view from your window?" },
          { role: "assistant", recall_count: 2, thinking: "…", text: "It's the one you told me about in **May**." },
          { role: "user", text: "I'd forgotten!", row: { actionsVisible: true } },
        ]}
      >
        <BubbleSurface
          preferences={{ blur: true, blurIntensity: 45, transparency: 0.6, text: "theme", customTextColor: "#202020" }}
          style={{ alignSelf: "flex-end", borderRadius: 18, padding: 14, marginTop: 150 }}
        >
          <MessageMarkdown text={"Frosted glass,\nand what lies behind it"} trimTrailingParagraphSpacing />
        </BubbleSurface>
      </SampleConversation>
    </ChatSurfaceProvider>
  );
}
