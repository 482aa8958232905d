import { Image, type ImageProps, type ImageStyle } from "react-native";
import { growthBubbleStamp } from "@/ui/growth/pictures";

type GrowthBubbleStampProps = { assetKey: string; user?: boolean } & Pick<ImageProps, "onLoad" | "onError">;

/** The small picture in the lower corner of a growth bubble, on the speaker's side. */
export function GrowthBubbleStamp({ assetKey, user = false, ...events }: GrowthBubbleStampProps) {
  const source = growthBubbleStamp(assetKey);
  if (!source) return null;
  return (
    <Image
      {...events}
      source={source}
      resizeMode="contain"
      fadeDuration={0}
      aria-hidden
      style={[stamp, user ? { right: 8 } : { left: 8 }]}
    />
  );
}

const stamp: ImageStyle = { position: "absolute", bottom: 3, width: 30, height: 26, pointerEvents: "none" };
