import { TurboModuleRegistry } from "react-native";
import { captureRef } from "react-native-view-shot";

export type ViewCapture = { captureRef: typeof captureRef };

/** Draws a mounted view into an image file, where the device can. */
export const viewCapture: ViewCapture | undefined = TurboModuleRegistry.get("RNViewShot") ? { captureRef } : undefined;
