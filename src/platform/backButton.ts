import { BackHandler } from "react-native";

/** Takes every press of the system's back button for itself, until it is called off. The newest listener comes first. */
export function takeBackButton(listener: () => void): () => void {
  const subscription = BackHandler.addEventListener("hardwareBackPress", () => {
    listener();
    return true;
  });
  return () => subscription.remove();
}
