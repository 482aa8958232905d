import { useLocalSearchParams } from "expo-router";
import { ChatScreen, chatScreens } from "../../fixtures-data/chatScreens";

/** Home, header, drawer and menus of a chat, each in a state that a user would have to tap their way to. */
export default function Screen() {
  const { screen } = useLocalSearchParams<{ screen: string }>();
  const state = chatScreens[screen];
  return state ? <ChatScreen {...state} /> : null;
}
