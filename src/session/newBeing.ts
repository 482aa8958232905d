import { useNavigation } from "expo-router";
import { resetShellStackAfterCommit, type RootNavigation } from "@/core/navigation/shellStack";
import type { BeingInput } from "./beings";
import { useAppStore } from "./store";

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

/** Makes a being and lands with them; after a failure the page stays. */
export function useBeingCreation(source?: string) {
  const land = useLandWithBeing(source);
  const isCreating = useAppStore((state) => state.beingSaving);
  return {
    isCreating,
    /** Whether there is a new being now. */
    async create(input: BeingInput): Promise<boolean> {
      const beingId = await useAppStore.getState().createBeing(input);
      if (beingId !== null) await land(beingId);
      return beingId !== null;
    },
  };
}
