/*
 * Places the background's image a second time inside a bubble and shifts it against the bubble's
 * own movement. A frame callback on the UI thread measures both views and writes their distance to
 * a shared value, from which the animated style takes its translation. React state changes only
 * when the bubble enters or leaves the background's area or the image fails, and it decides
 * whether the copy is mounted.
 */
import { useState } from "react";
import { Image, StyleSheet, View } from "react-native";
import Animated, {
  measure,
  useAnimatedRef,
  useAnimatedStyle,
  useFrameCallback,
  useSharedValue,
  type AnimatedRef,
} from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import type { ChatBackgroundLayer } from "@/ui/surface";

type BubbleImageBackdropProps = { layer: ChatBackgroundLayer; radius: number };

/** A blurred copy of the chat's background image that stays exactly over the real one while the bubble scrolls. */
export function BubbleImageBackdrop({ layer, radius }: BubbleImageBackdropProps) {
  const bubble = useAnimatedRef<Animated.View>();
  // A layer's ref is always an animated one, because no other can be measured on the UI thread.
  const background = layer.ref as AnimatedRef<View>;
  // `x` and `y` are the background's top left corner as seen from the bubble's.
  const offset = useSharedValue({ x: 0, y: 0, visible: false });
  const [visible, setVisible] = useState(false);
  const [failed, setFailed] = useState(false);

  // Created inactive and started by the bubble's first layout, since a view can't be measured
  // before it has one.
  const follow = useFrameCallback(() => {
    const own = measure(bubble);
    const image = measure(background);
    const before = offset.value;
    // With the background at `pageY` 100 and the bubble at 340, `y` is -240, which puts the copy's
    // top back at 100. Edges that merely touch don't count as visible. If either view can't be
    // measured, the last offset is kept and the copy hidden.
    const next =
      own && image
        ? {
            x: image.pageX - own.pageX,
            y: image.pageY - own.pageY,
            visible:
              own.pageY < image.pageY + image.height &&
              own.pageY + own.height > image.pageY &&
              own.pageX < image.pageX + image.width &&
              own.pageX + own.width > image.pageX,
          }
        : { ...before, visible: false };
    // Crosses to the React thread only on a change, not on each frame.
    if (next.visible !== before.visible) scheduleOnRN(setVisible, next.visible);
    // `next` is a new object on each frame, so its fields are compared; assigning it regardless
    // would update the style even at rest.
    if (next.x !== before.x || next.y !== before.y || next.visible !== before.visible) offset.value = next;
  }, false);
  const position = useAnimatedStyle(() => {
    // The opacity takes effect on the UI thread, without waiting for React to mount or unmount the
    // copy.
    const { x, y, visible: shown } = offset.value;
    return { opacity: shown ? 1 : 0, transform: [{ translateX: x }, { translateY: y }] };
  });

  return (
    <Animated.View
      ref={bubble}
      collapsable={false}
      pointerEvents="none"
      style={StyleSheet.absoluteFill}
      onLayout={() => follow.setActive(true)}
    >
      {visible && !failed && (
        <Animated.View style={[styles.copy, { width: layer.width, height: layer.height }, position]}>
          <Image
            source={layer.source}
            blurRadius={radius}
            fadeDuration={0}
            resizeMode="cover"
            onError={() => setFailed(true)}
            style={{
              position: "absolute",
              left: layer.left,
              top: layer.top,
              width: layer.imageWidth,
              height: layer.imageHeight,
            }}
          />
          {layer.overlayColor && <View style={[StyleSheet.absoluteFill, { backgroundColor: layer.overlayColor }]} />}
        </Animated.View>
      )}
    </Animated.View>
  );
}

/**
 * Anchored at the top left, so that the translation equals the measured distance.
 */
const styles = StyleSheet.create({ copy: { position: "absolute", top: 0, left: 0, overflow: "hidden" } });
