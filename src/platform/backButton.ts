import { BackHandler } from "react-native";

/** The listener gets every press of the system's back button until it unsubscribes. The newest listener comes first. */
export function takeBackButton(listener: () => void): () => void {
  const subscription = BackHandler.addEventListener("hardwareBackPress", () => {
    listener();
    return true;
  });
  return () => subscription.remove();
}
