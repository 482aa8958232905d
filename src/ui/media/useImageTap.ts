import { GestureStateManager, useTapGesture } from "react-native-gesture-handler";

type ImageTapOptions = { taps: 1 | 2; enabled?: boolean; /** A worklet. */ onTap: () => void };

/** A tap on an image that can also be moved and zoomed: neither a quick drag nor a pinch passes for one. */
export function useImageTap({ taps, enabled = true, onTap }: ImageTapOptions) {
  return useTapGesture({
    enabled,
    numberOfTaps: taps,
    maxDistance: 8,
    onTouchesDown: (event) => {
      "worklet";
      if (event.numberOfTouches > 1) GestureStateManager.fail(event.handlerTag);
    },
    onActivate: () => {
      "worklet";
      onTap();
    },
  });
}
