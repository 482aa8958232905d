import { Linking } from "react-native";

/** Opens an address outside the app; fails when nothing on the device takes it. */
export async function openAddress(address: string): Promise<void> {
  await Linking.openURL(address);
}
