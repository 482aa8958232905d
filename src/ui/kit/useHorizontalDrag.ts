import { useRef, useState } from "react";
import type { GestureResponderEvent, LayoutChangeEvent, ViewProps } from "react-native";

type HorizontalDrag = {
  disabled?: boolean;
  /** Where the finger is, from 0 at the start to 1 at the end of the view; beyond them outside it. */
  onDrag: (position: number) => void;
};

/** Makes a view a track that a finger moves along. What lies inside must take no touches. */
export function useHorizontalDrag({ disabled, onDrag }: HorizontalDrag): ViewProps {
  const [width, setWidth] = useState(0);
  const start = useRef({ position: 0, pageX: 0 });
  return {
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
    onStartShouldSetResponder: () => !disabled && width > 0,
    // A page that scrolls must not take the drag over.
    onResponderTerminationRequest: () => false,
    onResponderGrant: ({ nativeEvent: { locationX, pageX } }: GestureResponderEvent) => {
      start.current = { position: locationX, pageX };
      onDrag(locationX / width);
    },
    onResponderMove: ({ nativeEvent: { pageX } }: GestureResponderEvent) => {
      if (!disabled) onDrag((start.current.position + pageX - start.current.pageX) / width);
    },
  };
}
