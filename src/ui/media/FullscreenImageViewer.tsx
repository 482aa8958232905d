import { useUIInteractionLock } from "@ostrel/loom-ui";
import { useCallback, useRef, useState, type ReactNode } from "react";
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { GestureDetector } from "react-native-gesture-handler";
import Animated, { useAnimatedReaction, useAnimatedStyle, useSharedValue } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useTranslation } from "@/core/i18n";
import { SystemBars } from "@/platform/systemBars";
import { uiRuntime } from "@/slots/seam";
import { FeedbackModal } from "../sheets";
import { FullscreenImagePage, previewSize, type FullscreenImageSource } from "./FullscreenImagePage";
import { useViewerMotion } from "./useViewerMotion";
import { largestZoom } from "./viewerMotion";

type ImageList = {
  images: readonly FullscreenImageSource[];
  initialIndex: number;
  /** Told of every page that the viewer settles on. */
  onIndexChange?: (index: number) => void;
  /** Drawn for an image that has no address yet. */
  renderPlaceholder?: (index: number) => ReactNode;
};

type FullscreenImageViewerProps = { visible: boolean; onClose: () => void } & (
  ImageList | (FullscreenImageSource & { images?: undefined })
);

/** Images on black, one at a time: swipe sideways for the next, pinch to zoom, tap or pull down to close. */
export function FullscreenImageViewer(props: FullscreenImageViewerProps) {
  useUIInteractionLock(uiRuntime, props.visible);
  return props.visible ? <FullscreenImageSession {...props} /> : null;
}

const pageKey = (image: FullscreenImageSource, index: number) =>
  JSON.stringify([index, image.previewURI, image.previewHeaders, image.originalURI, image.originalHeaders]);

function FullscreenImageSession(props: FullscreenImageViewerProps) {
  const { t } = useTranslation();
  const { width, height } = useWindowDimensions();
  const list: ImageList = props.images ? props : { images: [props], initialIndex: 0 };
  const { images, initialIndex, onIndexChange, renderPlaceholder } = list;
  const pageKeys = images.map(pageKey);
  const [activeIndex, setActiveIndex] = useState(initialIndex);
  const active = images[activeIndex];

  const { page, scale, translateX, translateY, gesture } = useViewerMotion({
    window: { width, height },
    count: images.length,
    largestZoom: active ? largestZoom(previewSize(active), { width, height }) : 1,
    initialIndex,
    subject: props.images ? undefined : props.originalURI,
    onPage: (index) => onIndexChange?.(index),
    onClose: props.onClose,
  });
  useAnimatedReaction(
    () => Math.round(page.value),
    (index) => scheduleOnRN(setActiveIndex, index),
  );

  const drawn = useSharedValue<Record<string, boolean>>({});
  // The first image has the connection to itself until it is drawn.
  const [reach, setReach] = useState(0);
  const reported = useRef<Record<string, boolean>>({});
  const reportReady = useCallback(
    (key: string, ready: boolean) => {
      // Two reports may come before the first reaches the shared value.
      reported.current = { ...reported.current, [key]: ready };
      drawn.value = reported.current;
      if (ready) setReach(1);
    },
    [drawn],
  );

  const backdrop = useAnimatedStyle(() => {
    if (!drawn.value[pageKeys[Math.round(page.value)] ?? ""]) return { opacity: 0 };
    return { opacity: scale.value > 1 ? 1 : 1 - Math.min(Math.max(translateY.value, 0) / Math.max(height, 1), 1) };
  });
  const moved = useAnimatedStyle(() => ({
    transform: [{ translateX: translateX.value }, { translateY: translateY.value }, { scale: scale.value }],
  }));
  const strip = useAnimatedStyle(() => ({ transform: [{ translateX: -page.value * width }] }));
  // A zoomed image is wider than the window: its neighbours would show at its sides.
  const others = useAnimatedStyle(() => ({ opacity: scale.value > 1 ? 0 : 1 }));

  return (
    <FeedbackModal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={props.onClose}
    >
      <SystemBars scheme="dark" />
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, backdrop]} />
      <GestureDetector gesture={gesture}>
        <View accessible accessibilityLabel={t("message.fullscreenImage")} style={styles.area}>
          <Animated.View style={[{ width, height }, moved]}>
            <Animated.View style={[styles.strip, strip]}>
              {images.map((image, index) => (
                <Animated.View key={pageKeys[index]} style={[{ width, height }, index !== activeIndex && others]}>
                  {Math.abs(index - activeIndex) <= reach && (
                    <FullscreenImagePage
                      name={pageKeys[index]!}
                      image={image}
                      window={{ width, height }}
                      spinner={!renderPlaceholder}
                      onReady={reportReady}
                    />
                  )}
                </Animated.View>
              ))}
            </Animated.View>
          </Animated.View>
        </View>
      </GestureDetector>
      {renderPlaceholder && active && !active.previewURI && !active.originalURI && (
        <View style={[StyleSheet.absoluteFill, styles.placeholder]}>{renderPlaceholder(activeIndex)}</View>
      )}
    </FeedbackModal>
  );
}

const styles = StyleSheet.create({
  backdrop: { backgroundColor: "#000000", pointerEvents: "none" },
  area: { flex: 1, overflow: "hidden" },
  strip: { flexDirection: "row" },
  placeholder: { pointerEvents: "box-none" },
});
