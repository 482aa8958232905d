import { useNavigation } from "expo-router";
import { resetShellStackAfterCommit, type RootNavigation } from "@/core/navigation/shellStack";
import { useAppStore } from "../store";

/**
 * Every way of making a being ends here: this opens the new being's chat or, if the user came from the phone, their
 * conversation there. If the user has left the page meanwhile, nothing opens.
 */
export function useLandWithBeing(source?: string): (beingId: string) => Promise<void> {
  const page = useNavigation();
  const root = useNavigation<RootNavigation>("/");
  return async (beingId) => {
    if (!page.isFocused()) return;
    useAppStore.getState().startNewChat(beingId);
    const params = { being_id: beingId };
    const conversation = { name: "phone/chat", params, state: { routes: [{ name: "index", params }] } };
    const screens = source === "phone" ? [{ name: "phone/index" }, conversation] : "chat/index";
    await resetShellStackAfterCommit(root, screens, () => page.isFocused());
  };
}
