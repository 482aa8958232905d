/*
 * Shows the image under a crop frame and lets gestures move them. The outer component only
 * measures its space; the inner one derives the setup from that size and gives it to
 * `useCropMotion`, whose shared values drive the animated styles. Frame and shade are both
 * computed from the same `bounds`, so they can't drift apart. The parent learns the result only by
 * calling the function behind `ref`.
 */
import { Image } from "expo-image";
import { useImperativeHandle, useMemo, useState, type Ref } from "react";
import { StyleSheet, View } from "react-native";
import { GestureDetector } from "react-native-gesture-handler";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { useTheme } from "@/slots/theme";
import { scaled, ZOOM_DETAIL, type Size } from "../media/placement";
import { cropSetup, type Bounds, type CropMode, type ImageView } from "./cropGeometry";
import { useCropMotion } from "./useCropMotion";

/** Reads what lies under the crop frame at this moment. */
export type ReadCrop = () => { view: ImageView; bounds: Bounds };

type CropStageProps = {
  /**
   * Null until the first layout, so callers must expect to find nothing to call.
   */
  ref: Ref<ReadCrop>;
  uri: string;
  image: Size;
  mode: CropMode;
  /** Behind the image in fit mode. */
  color: string;
  disabled: boolean;
  /** Draws a round guide, for pictures that the app shows as circles. */
  round: boolean;
};

export function CropStage(props: CropStageProps) {
  // Nothing is drawn before the size is known, because the setup needs it to place the frame.
  const [stage, setStage] = useState<Size>();
  return (
    <View
      testID="crop-stage"
      style={styles.fill}
      onLayout={({ nativeEvent: { layout } }) => setStage({ width: layout.width, height: layout.height })}
    >
      {stage && <SizedStage {...props} stage={stage} />}
    </View>
  );
}

function SizedStage({ ref, uri, image, mode, color, disabled, round, stage }: CropStageProps & { stage: Size }) {
  const { colors } = useTheme();
  // Memoised so that an ordinary render, such as one for a new colour, leaves the setup as it was.
  // A new mode, image or stage size makes another.
  const setup = useMemo(() => cropSetup(mode, image, stage), [mode, image, stage]);
  const { scale, translateX, translateY, bounds, gesture, read } = useCropMotion(setup, disabled);
  // Without a dependency list the handle is renewed on every render, so the parent gets the
  // current `read`.
  useImperativeHandle(ref, () => read);

  // The image is laid out `ZOOM_DETAIL` times larger than its cover size and shrunk by the same
  // factor in the transform. At scale 1 it thus looks as large as the cover, yet has detail in
  // reserve for zooming in.
  const size = scaled(setup.cover, ZOOM_DETAIL);
  const moved = useAnimatedStyle(() => ({
    transform: [
      { translateX: translateX.value },
      { translateY: translateY.value },
      { scale: scale.value / ZOOM_DETAIL },
    ],
  }));
  /** The crop frame, or a border around it whose inner edge lies on it. */
  const framed = (border: number, { left, right, top, bottom }: Bounds) => {
    "worklet";
    // Bounds count from the centre of the stage, styles from its top left corner. On a stage 400
    // wide, a left edge at -160 lands at 200 - 160 = 40.
    return {
      left: stage.width / 2 + left - border,
      top: stage.height / 2 + top - border,
      width: right - left + 2 * border,
      height: bottom - top + 2 * border,
    };
  };
  // A border as wide as the stage's longer side covers everything around the frame. On a stage of
  // 400 by 340 with a frame 320 wide, the box starts at 40 - 400 = -360 and is 1120 wide, and its
  // inner edge is the frame again. The stage clips the rest.
  const shade = Math.max(stage.width, stage.height);
  const frame = useAnimatedStyle(() => framed(0, bounds.value));
  const surroundings = useAnimatedStyle(() => framed(shade, bounds.value));

  return (
    <GestureDetector gesture={gesture}>
      <View style={styles.stage}>
        {mode === "fit" && <Animated.View style={[styles.frame, frame, { backgroundColor: color }]} />}
        <Animated.View
          style={[
            styles.frame,
            size,
            { left: (stage.width - size.width) / 2, top: (stage.height - size.height) / 2 },
            moved,
          ]}
        >
          <Image source={{ uri }} contentFit="fill" style={styles.fill} />
        </Animated.View>
        <Animated.View style={[styles.frame, surroundings, { borderWidth: shade, borderColor: colors.mediaScrim }]} />
        <Animated.View testID="crop-frame" style={[styles.frame, styles.outline, frame]}>
          {round && <View style={styles.round} />}
          {mode === "free" &&
            corners.map((corner, index) => (
              <View key={index} style={[styles.corner, { borderColor: colors.ink }, corner]} />
            ))}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

const WEIGHT = 3;
/**
 * Each corner is shifted outwards by its line's weight, so the lines surround the cut instead of
 * hiding its edge.
 */
const corners = [
  { left: -WEIGHT, top: -WEIGHT, borderLeftWidth: WEIGHT, borderTopWidth: WEIGHT },
  { right: -WEIGHT, top: -WEIGHT, borderRightWidth: WEIGHT, borderTopWidth: WEIGHT },
  { left: -WEIGHT, bottom: -WEIGHT, borderLeftWidth: WEIGHT, borderBottomWidth: WEIGHT },
  { right: -WEIGHT, bottom: -WEIGHT, borderRightWidth: WEIGHT, borderBottomWidth: WEIGHT },
];

/** White lines would be lost on a pale picture. */
const lineShadow = "0 0 3px #00000066";

/**
 * The layers in `frame` let touches through, so the gesture is left to the stage view beneath
 * them.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  stage: { flex: 1, overflow: "hidden" },
  frame: { position: "absolute", pointerEvents: "none" },
  outline: { outlineWidth: 1, outlineColor: "#FFFFFFCC", outlineStyle: "solid", boxShadow: lineShadow },
  round: { flex: 1, borderRadius: 9999, borderWidth: 1, borderColor: "#FFFFFF99", boxShadow: lineShadow },
  corner: { position: "absolute", width: 20, height: 20 },
});
