import type { ImageProps } from "expo-image";

export type AnimatedImageProps = Pick<ImageProps, "style" | "accessibilityLabel"> & {
  uri: string;
  /** False stops the animation. */
  playing: boolean;
};
