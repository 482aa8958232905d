/** Runs a worklet where the viewport's state lives. */
export { scheduleOnUI as onViewportThread } from "react-native-worklets";
