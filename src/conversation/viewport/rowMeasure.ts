import type { HostInstance, LayoutChangeEvent } from "react-native";

type Place = { y: number; height: number };

/** Layout events tell the place of every row, also of one that merely moves. */
export const rowLayoutProps = (onPlace: (place: Place) => void) => ({
  onLayout: (event: LayoutChangeEvent) => onPlace(event.nativeEvent.layout),
});

export const measureRow = (_row: HostInstance): Place | undefined => undefined;
