import type { ViewProps } from "react-native";
import type { FingerListener } from "./fingerEvents.types";

/**
 * Tells of a finger without taking it from anybody. A text that can be selected needs it, too, and as soon as Android
 * selects a word there, it ends the gestures of gesture-handler.
 */
export const fingerEvents = ({ down, move, up, cancel }: FingerListener): ViewProps => ({
  onTouchStart: down,
  onTouchMove: move,
  onTouchEnd: up,
  onTouchCancel: cancel,
});
