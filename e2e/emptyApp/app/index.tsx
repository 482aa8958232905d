import { Text } from "react-native";

/** The least that an app of our framework can be: what our own start is measured against. */
export default function Empty() {
  return <Text>Ready</Text>;
}
