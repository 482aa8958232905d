import { useCallback, useEffect, useLayoutEffect, useRef } from "react";
import { usePanGesture, usePinchGesture, useSimultaneousGestures } from "react-native-gesture-handler";
import { cancelAnimation, useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import type { Size } from "./placement";
import { useImageTap } from "./useImageTap";
import { closesOnRelease, pageAfterDrag, pageAfterRelease, pullAfterDrag, zoomWithin } from "./viewerMotion";

const TURN = { duration: 200 };
const LEAVE = { duration: 180 };
const SETTLE = { duration: 160 };

type ViewerMotionOptions = {
  window: Size;
  count: number;
  /** Of the image in front. */
  largestZoom: number;
  initialIndex: number;
  /** When this changes, the viewer starts again with the initial image. */
  subject: unknown;
  onPage: (index: number) => void;
  onClose: () => void;
};

/** Where the viewer's images stand, and the gestures that move them, all on the UI thread. */
export function useViewerMotion(options: ViewerMotionOptions) {
  const { window, count, largestZoom, initialIndex, subject, ...callbacks } = options;
  /** In pages; fractional while it moves. */
  const page = useSharedValue(initialIndex);
  const scale = useSharedValue(1);
  const translateX = useSharedValue(0);
  const translateY = useSharedValue(0);
  const start = useSharedValue({ page: 0, scale: 1, x: 0, y: 0 });
  const axis = useSharedValue<"none" | "horizontal" | "vertical">("none");

  const latest = useRef(callbacks);
  useLayoutEffect(() => {
    latest.current = callbacks;
  });
  const notifyPage = useCallback((index: number) => latest.current.onPage(index), []);
  const close = useCallback(() => latest.current.onClose(), []);

  useEffect(() => {
    page.value = initialIndex;
    scale.value = 1;
    translateX.value = 0;
    translateY.value = 0;
  }, [initialIndex, subject, page, scale, translateX, translateY]);

  const turnTo = (target: number, timing: { duration: number }) => {
    "worklet";
    page.value = withTiming(target, timing, (finished) => {
      "worklet";
      if (finished) scheduleOnRN(notifyPage, target);
    });
  };
  const recentre = () => {
    "worklet";
    translateX.value = withTiming(0, SETTLE);
    translateY.value = withTiming(0, SETTLE);
  };

  const pinch = usePinchGesture({
    onActivate: () => {
      "worklet";
      cancelAnimation(page);
      page.value = Math.round(page.value);
      scheduleOnRN(notifyPage, page.value);
      start.value = { ...start.value, scale: scale.value };
    },
    onUpdate: (event) => {
      "worklet";
      scale.value = zoomWithin(start.value.scale * event.scale, largestZoom);
    },
    onDeactivate: () => {
      "worklet";
      if (scale.value > 1) return;
      translateX.value = 0;
      translateY.value = 0;
    },
  });

  const pan = usePanGesture({
    minDistance: 8,
    maxPointers: 1,
    onActivate: () => {
      "worklet";
      cancelAnimation(page);
      start.value = { page: page.value, scale: scale.value, x: translateX.value, y: translateY.value };
      axis.value = "none";
    },
    onUpdate: ({ translationX, translationY }) => {
      "worklet";
      if (scale.value > 1) {
        translateX.value = start.value.x + translationX;
        translateY.value = start.value.y + translationY;
        return;
      }
      if (axis.value === "none") {
        // The event that starts the gesture tells of no movement yet.
        if (translationX === 0 && translationY === 0) return;
        axis.value = Math.abs(translationX) > Math.abs(translationY) ? "horizontal" : "vertical";
      }
      if (axis.value === "horizontal" && count > 1) {
        page.value = pageAfterDrag(start.value.page, translationX, window.width, count);
      } else {
        translateX.value = 0;
        translateY.value = pullAfterDrag({ x: translationX, y: translationY });
      }
    },
    onDeactivate: ({ canceled, velocityX, velocityY }) => {
      "worklet";
      if (scale.value > 1) return;
      if (canceled) {
        turnTo(Math.round(page.value), SETTLE);
        recentre();
      } else if (axis.value === "horizontal" && count > 1) {
        turnTo(pageAfterRelease(page.value, velocityX, window.width, count), TURN);
      } else if (closesOnRelease(translateY.value, velocityY, window)) {
        translateY.value = withTiming(window.height, LEAVE, (finished) => {
          "worklet";
          if (finished) scheduleOnRN(close);
        });
      } else {
        recentre();
      }
    },
  });

  const tap = useImageTap({
    taps: 1,
    onTap: () => {
      "worklet";
      scheduleOnRN(close);
    },
  });

  return { page, scale, translateX, translateY, gesture: useSimultaneousGestures(pinch, pan, tap) };
}
