import { useLayoutEffect, useRef } from "react";
import { usePanGesture, usePinchGesture, useSimultaneousGestures } from "react-native-gesture-handler";
import { useSharedValue, withTiming } from "react-native-reanimated";
import { clamp } from "../media/placement";
import { useImageTap } from "../media/useImageTap";
import {
  clampTranslation,
  grabbedEdges,
  lowestZoom,
  MAXIMUM_LIVE_SCALE,
  MAXIMUM_ZOOM,
  resizeBounds,
  scaledBounds,
  type CropSetup,
  type GrabbedEdges,
} from "./cropGeometry";

const SETTLE = { duration: 160 };
const RESET = { duration: 200 };

/** Where the image and its crop frame stand, and the gestures that move them, all on the UI thread. */
export function useCropMotion(setup: CropSetup, disabled: boolean) {
  const { stage, cover, initialScale, initialBounds } = setup;
  const scale = useSharedValue(initialScale);
  const translateX = useSharedValue(0);
  const translateY = useSharedValue(0);
  const bounds = useSharedValue(initialBounds);
  /** The values at the start of a gesture. A pinch saves them again whenever a finger is added or lifted. */
  const saved = useSharedValue({
    scale: 1,
    x: 0,
    y: 0,
    focalX: 0,
    focalY: 0,
    bounds: initialBounds,
    fingers: 1,
    pinched: 1,
  });
  /** Where the finger came down: a pan begins only after some movement. */
  const touch = useSharedValue({ x: 0, y: 0 });
  const grabbed = useSharedValue<GrabbedEdges>({ x: 0, y: 0 });

  const known = useRef(setup);
  useLayoutEffect(() => {
    const before = known.current;
    known.current = setup;
    if (before === setup) return;
    if (before.mode === setup.mode) {
      // Only the stage has changed, as when the keyboard opens: the frame keeps showing the same part of the image.
      const grown = setup.cover.width / before.cover.width;
      translateX.value *= grown;
      translateY.value *= grown;
      bounds.value = scaledBounds(bounds.value, grown);
    } else {
      scale.value = setup.initialScale;
      translateX.value = 0;
      translateY.value = 0;
      bounds.value = setup.initialBounds;
    }
  }, [setup, scale, translateX, translateY, bounds]);

  const clampX = (value: number, zoom: number) => {
    "worklet";
    return clampTranslation(value, cover.width * zoom, "x", setup, bounds.value);
  };
  const clampY = (value: number, zoom: number) => {
    "worklet";
    return clampTranslation(value, cover.height * zoom, "y", setup, bounds.value);
  };
  const save = (focalX: number, focalY: number, fingers = 1, pinched = 1) => {
    "worklet";
    const now = { scale: scale.value, x: translateX.value, y: translateY.value, bounds: bounds.value };
    const focal = { focalX: focalX - stage.width / 2, focalY: focalY - stage.height / 2 };
    saved.value = { ...now, ...focal, fingers, pinched };
  };

  const pinch = usePinchGesture({
    enabled: !disabled,
    onActivate: (event) => {
      "worklet";
      save(event.focalX, event.focalY, event.numberOfPointers);
    },
    onUpdate: (event) => {
      "worklet";
      // Fingers are rarely lifted at the same moment. The focal point then moves from the middle between them to the
      // one that stays, and the image would jump.
      if (event.numberOfPointers !== saved.value.fingers) {
        save(event.focalX, event.focalY, event.numberOfPointers, event.scale);
      }
      const from = saved.value;
      const lowest = lowestZoom(setup, bounds.value, true);
      const zoom = clamp((from.scale * event.scale) / from.pinched, lowest, MAXIMUM_LIVE_SCALE);
      const grown = zoom / from.scale;
      scale.value = zoom;
      translateX.value = clampX(event.focalX - stage.width / 2 + (from.x - from.focalX) * grown, zoom);
      translateY.value = clampY(event.focalY - stage.height / 2 + (from.y - from.focalY) * grown, zoom);
    },
    onDeactivate: () => {
      "worklet";
      const settled = clamp(scale.value, lowestZoom(setup, bounds.value, false), MAXIMUM_ZOOM);
      if (settled === scale.value) return;
      scale.value = withTiming(settled, SETTLE);
      translateX.value = withTiming(clampX(translateX.value, settled), SETTLE);
      translateY.value = withTiming(clampY(translateY.value, settled), SETTLE);
    },
  });

  const pan = usePanGesture({
    enabled: !disabled,
    minDistance: 2,
    maxPointers: 1,
    onBegin: ({ x, y }) => {
      "worklet";
      touch.value = { x, y };
    },
    onActivate: () => {
      "worklet";
      save(touch.value.x, touch.value.y);
      const { focalX, focalY } = saved.value;
      grabbed.value = setup.mode === "free" ? grabbedEdges(focalX, focalY, bounds.value) : { x: 0, y: 0 };
    },
    onUpdate: ({ translationX, translationY }) => {
      "worklet";
      if (grabbed.value.x || grabbed.value.y) {
        const view = { cover, scale: scale.value, translateX: translateX.value, translateY: translateY.value };
        const movement = { x: translationX, y: translationY };
        bounds.value = resizeBounds(saved.value.bounds, grabbed.value, movement, setup, view);
        return;
      }
      translateX.value = clampX(saved.value.x + translationX, scale.value);
      translateY.value = clampY(saved.value.y + translationY, scale.value);
    },
  });

  const doubleTap = useImageTap({
    taps: 2,
    enabled: !disabled,
    onTap: () => {
      "worklet";
      scale.value = withTiming(initialScale, RESET);
      translateX.value = withTiming(0, RESET);
      translateY.value = withTiming(0, RESET);
      bounds.value = initialBounds;
    },
  });

  return {
    scale,
    translateX,
    translateY,
    bounds,
    gesture: useSimultaneousGestures(pinch, pan, doubleTap),
    /** What the user sees at this moment. */
    read: () => ({
      view: { cover, scale: scale.value, translateX: translateX.value, translateY: translateY.value },
      bounds: bounds.value,
    }),
  };
}
