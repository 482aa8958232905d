import { Image } from "expo-image";
import { useState } from "react";
import { View } from "react-native";
import { officialBeingData, type OfficialBeingId } from "./officialBeings";

/** How much of what a frame cuts off is taken from above: the faces are near the top. */
const CUT_ABOVE = 0.23;

type OfficialBeingPortraitProps = { id: OfficialBeingId; ratio?: number };

export function OfficialBeingPortrait({ id, ratio }: OfficialBeingPortraitProps) {
  const { portrait, portraitRatio } = officialBeingData[id];
  const [width, setWidth] = useState(0);
  const frameRatio = ratio ?? portraitRatio;
  const height = width / portraitRatio;
  const cutOff = Math.max(0, height - width / frameRatio);
  return (
    <View
      className="w-full overflow-hidden bg-ostrel-soft"
      style={{ aspectRatio: frameRatio }}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
    >
      {width > 0 && (
        <Image source={portrait} style={{ width, height, position: "absolute", top: -cutOff * CUT_ABOVE }} />
      )}
    </View>
  );
}
