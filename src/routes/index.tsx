/*
 * Renders the word Ostrel as padded text, without any state.
 */
import { Text } from "react-native";

export default function Index() {
  return <Text className="p-4 text-lg">Ostrel</Text>;
}
