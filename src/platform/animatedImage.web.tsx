import { Image } from "expo-image";
import { View } from "react-native";
import type { AnimatedImageProps } from "./animatedImage.types";

/** Browsers can't stop an animated image, so an image that shouldn't play leaves its place empty. */
export const AnimatedImage = ({ uri, playing, style, accessibilityLabel }: AnimatedImageProps) =>
  playing ? (
    <Image source={{ uri }} contentFit="contain" style={style} accessibilityLabel={accessibilityLabel} />
  ) : (
    <View style={style as object} accessibilityLabel={accessibilityLabel} role="img" />
  );
