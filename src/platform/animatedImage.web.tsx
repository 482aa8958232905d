import { Image } from "expo-image";
import { View } from "react-native";
import type { AnimatedImageProps } from "./animatedImage.types";

/** A browser can't hold a moving picture still, so one that shouldn't play leaves its place empty. */
export const AnimatedImage = ({ uri, playing, style, accessibilityLabel }: AnimatedImageProps) =>
  playing ? (
    <Image source={{ uri }} contentFit="contain" style={style} accessibilityLabel={accessibilityLabel} />
  ) : (
    <View style={style as object} accessibilityLabel={accessibilityLabel} role="img" />
  );
