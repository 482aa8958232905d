import { Text } from "react-native";

/** The smallest app that this framework can build, to compare the start of our app with. */
export default function Empty() {
  return <Text>Ready</Text>;
}
