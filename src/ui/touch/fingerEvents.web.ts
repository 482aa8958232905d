/*
 * Reports a finger through the responder system.
 */
import type { ViewProps } from "react-native";
import type { FingerListener } from "./fingerEvents.types";

/** A mouse counts as a finger, too. */
export const fingerEvents = ({ down, move, up, cancel }: FingerListener): ViewProps => ({
  // Without this claim the view isn't granted the touch, and no handler runs.
  onStartShouldSetResponder: () => true,
  onResponderGrant: down,
  onResponderMove: move,
  onResponderRelease: up,
  onResponderTerminate: cancel,
});
