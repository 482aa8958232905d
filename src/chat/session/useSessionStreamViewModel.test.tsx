/*
 * Checks that a pending send is shown as a message, survives a reset of the realtime store, and
 * gives way to the stored message with the same request id.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { companionDatabase } from "@/data/database";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useSessionStreamViewModel } from "./useSessionStreamViewModel";

test("a message on its way stays in sight when the session is renewed, until it is stored", async () => {
  const draftKey = "chat:1:10";
  const send = { requestId: "r1", text: "Hello", beingId: "2", chatId: "10" };
  // Set before the hook mounts, so the message can only come from the draft store.
  await useChatDraftStore.getState().setPending(draftKey, send);
  const { result } = await renderHook(() => useSessionStreamViewModel(null, "2", "10", { draftKey }));
  const shown = () => result.current.messages.map(({ id, text }) => `${id} ${text}`);
  await waitFor(() => expect(shown()).toEqual(["pending-r1 Hello"]));
  await act(async () => useCompanionRealtimeStore.getState().resetRealtime());
  expect(shown()).toEqual(["pending-r1 Hello"]);

  // The client_message_id equals the requestId, which ties the two together: one entry is expected
  // afterwards, not both.
  const stored = { id: "100", client_message_id: "r1", being_id: "2", chat_id: "10", role: "user", text: "Hello" };
  await act(() => companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [stored] } })));
  await waitFor(() => expect(shown()).toEqual(["100 Hello"]));
  // Storing the message also ends the request.
  expect(result.current.requestInFlight).toBe(false);
});
