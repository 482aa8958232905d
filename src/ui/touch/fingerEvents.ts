import type { ViewProps } from "react-native";
import type { FingerListener } from "./fingerEvents.types";

/**
 * Tells of a finger on a view without taking it from whatever else wants it: Android selects words in a text that lies
 * there, and gestures of other kinds would end that, or end by it.
 */
export const fingerEvents = ({ down, move, up, cancel }: FingerListener): ViewProps => ({
  onTouchStart: down,
  onTouchMove: move,
  onTouchEnd: up,
  onTouchCancel: cancel,
});
