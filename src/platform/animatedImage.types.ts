import type { ImageProps } from "expo-image";

export type AnimatedImageProps = Pick<ImageProps, "style" | "accessibilityLabel"> & {
  uri: string;
  /** False holds a moving picture still. */
  playing: boolean;
};
