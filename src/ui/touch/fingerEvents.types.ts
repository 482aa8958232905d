/*
 * Requires a handler for each of a touch's four phases.
 */
import type { GestureResponderEvent } from "react-native";

export type FingerListener = Record<"down" | "move" | "up" | "cancel", (event: GestureResponderEvent) => void>;
