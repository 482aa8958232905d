import type { ViewProps } from "react-native";
import type { FingerListener } from "./fingerEvents.types";

/**
 * Reports a finger's touch without taking the touch away from other views. A text that can be selected needs the touch,
 * too, and as soon as Android selects a word there, it ends the gestures of gesture-handler.
 */
export const fingerEvents = ({ down, move, up, cancel }: FingerListener): ViewProps => ({
  onTouchStart: down,
  onTouchMove: move,
  onTouchEnd: up,
  onTouchCancel: cancel,
});
