import { LinearGradient } from "expo-linear-gradient";
import { useState } from "react";
import { Image, StyleSheet, View, type ImageSourcePropType, type ViewStyle } from "react-native";
import { withAlpha } from "@/slots/theme/color";
import type { PaperLook, PaperPaint } from "./paperLook";
import { Piece } from "./PaperSheet";

type PaperPictureProps = { source: ImageSourcePropType; look: PaperLook; paint: PaperPaint };

/**
 * The picture below the text. It fills the rest of the page and shows the companion at its bottom, with more sky the
 * taller it is.
 */
export function PaperPicture({ source, look, paint }: PaperPictureProps) {
  const { key, isCover } = look;
  const [height, setHeight] = useState(0);
  const isFading = height > 200 && (key === "quote-note" || key === "recap-long");
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setHeight(layout.height)}
      style={{ flexGrow: 1, minHeight: isCover ? 190 : 110, marginTop: 8 }}
    >
      {/* Makes the picture taller on wide screens, so that the companion fits in. */}
      <View style={{ aspectRatio: 2.65 }} />
      <View
        style={[StyleSheet.absoluteFill, { borderRadius: 10, overflow: "hidden" }, isFading ? openTop : shapes[key]]}
      >
        <View style={styles.picture}>
          {/* Otherwise React Native would leave out half the pixels. */}
          <Image source={source} resizeMethod="none" fadeDuration={0} style={{ width: "100%", height: "100%" }} />
        </View>
        {isFading && (
          <>
            <Fade color={paint.paper} />
            {paint.tint && <Fade color={paint.tint.fill} strength={0.55} />}
          </>
        )}
      </View>
      {(key === "cover-together" || key === "album-margins") &&
        corners.map(([rotate, place]) => (
          <Piece key={rotate} name="corner" style={[place, { width: 28, height: 28, transform: [{ rotate }] }]} />
        ))}
    </View>
  );
}

const openTop = { borderTopLeftRadius: 0, borderTopRightRadius: 0 };
const arch = { borderTopLeftRadius: 64, borderTopRightRadius: 64 };

const shapes: Record<string, ViewStyle> = {
  "quote-postcard": { borderRadius: 2 },
  "quote-page": arch,
  "recap-chapters": arch,
};

const corners = [
  ["0deg", { top: -5, left: -5 }],
  ["90deg", { top: -5, right: -5 }],
  ["180deg", { bottom: -5, right: -5 }],
  ["270deg", { bottom: -5, left: -5 }],
] as const;

const Fade = ({ color, strength = 1 }: { color: string; strength?: number }) => (
  <LinearGradient
    colors={[withAlpha(color, strength), withAlpha(color, 0)]}
    style={{ position: "absolute", top: 0, left: 0, right: 0, bottom: 125 }}
  />
);

const styles = StyleSheet.create({
  // The companion's feet are at 84 % of the picture's height: the shift aligns them with the bottom.
  picture: {
    position: "absolute",
    bottom: 0,
    width: "100%",
    aspectRatio: 1080 / 2340,
    transform: [{ translateY: "15.5%" }],
  },
});
