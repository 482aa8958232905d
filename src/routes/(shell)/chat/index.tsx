import { Text, View } from "react-native";
import { useAvailableChats } from "@/core/session/available";

export default function ChatIndex() {
  const chats = useAvailableChats();
  return (
    <View>
      {chats.map((chat) => (
        <Text key={chat.id}>{chat.title}</Text>
      ))}
    </View>
  );
}
