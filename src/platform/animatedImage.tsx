import { Image } from "expo-image";
import { useEffect, useRef } from "react";
import type { AnimatedImageProps } from "./animatedImage.types";

/** An image that may move, fitted into its box. */
export function AnimatedImage({ uri, playing, ...image }: AnimatedImageProps) {
  const view = useRef<Image>(null);
  const apply = () => void (playing ? view.current?.startAnimating() : view.current?.stopAnimating());
  const latest = useRef(apply);
  useEffect(() => {
    latest.current = apply;
    apply();
  });
  return (
    <Image
      {...image}
      ref={view}
      source={{ uri }}
      contentFit="contain"
      autoplay={playing}
      // The view forgets calls that it got before its picture was loaded.
      onLoad={() => latest.current()}
    />
  );
}
