import { AnimatedImage } from "@/platform/animatedImage";
import type { AnimatedImageProps } from "@/platform/animatedImage.types";
import { useScreenFocused } from "@/slots/seam";
import { useAppActive } from "@/ui/page";

type StickerMediaProps = Omit<AnimatedImageProps, "playing"> & {
  /** Whether the picture's place is on the screen. */
  visible: boolean;
};

/** A picture that moves only while somebody can see it. */
export function StickerMedia({ visible, ...image }: StickerMediaProps) {
  const focused = useScreenFocused();
  const inFront = useAppActive();
  return <AnimatedImage {...image} playing={visible && focused && inFront} />;
}
