import { useNavigation } from "expo-router";
import { resetShellStackAfterCommit, type RootNavigation } from "@/core/navigation/shellStack";
import { useAppStore } from "../store";

/**
 * Where every way of making a being ends: with them, in the chat or, for someone who came from the phone, in the phone.
 * Who has left the page meanwhile stays where they are.
 */
export function useLandWithBeing(source?: string): (beingId: string) => Promise<void> {
  const page = useNavigation();
  const root = useNavigation<RootNavigation>("/");
  return async (beingId) => {
    if (!page.isFocused()) return;
    useAppStore.getState().startNewChat(beingId);
    const params = { being_id: beingId };
    const conversation = { name: "phone/chat", params, state: { routes: [{ name: "index", params }] } };
    await resetShellStackAfterCommit(root, source === "phone" ? [{ name: "phone/index" }, conversation] : "chat/index");
  };
}
