import { TurboModuleRegistry } from "react-native";
import { captureRef, releaseCapture } from "react-native-view-shot";

export type ViewCapture = {
  captureRef: typeof captureRef;
  /** Deletes a picture's file. */
  releaseCapture: typeof releaseCapture;
};

/** Draws a mounted view into an image file, where the device can. */
export const viewCapture: ViewCapture | undefined = TurboModuleRegistry.get("RNViewShot")
  ? { captureRef, releaseCapture }
  : undefined;
