import { View } from "react-native";
import { ChatRouteLoadingState, EmptyStateCard, SignInNeeded } from "@/features/chat/pages/RouteStates";

/** What the chat's pages show while there is no chat to show. */
export default function RouteStates() {
  return (
    <View style={{ flex: 1 }}>
      <SignInNeeded />
      <EmptyStateCard
        title="Your chats didn't load"
        description="Check your connection and try again."
        actionLabel="Try again"
        onAction={() => undefined}
      />
      <ChatRouteLoadingState />
    </View>
  );
}
