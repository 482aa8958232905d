/*
 * Runs the chat's view model against the real stores and the local database, with only the server
 * left out. Each test puts a message, a stream piece or a typing state into a store, then reads
 * what the hook returns. The tests share those stores, so each one uses its own chat id (10, 20,
 * 30) and can't see the others' data.
 */
import { act, renderHook, waitFor } from "@testing-library/react-native";
import { companionDatabase } from "@/data/database";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { useSessionStreamViewModel } from "./useSessionStreamViewModel";
import { useStreamingReply } from "./useStreamingReply";

test("a message on its way stays in sight when the session is renewed, until it is stored", async () => {
  const draftKey = "chat:1:10";
  // The draft needs a chat id: without one, the view model neither shows the open send again nor
  // watches for its stored copy.
  const send = { requestId: "r1", text: "Hello", beingId: "2", chatId: "10" };
  await useChatDraftStore.getState().setPending(draftKey, send);
  const { result } = await renderHook(() => useSessionStreamViewModel(null, "2", "10", { draftKey }));
  const shown = () => result.current.messages.map(({ id, text }) => `${id} ${text}`);
  await waitFor(() => expect(shown()).toEqual(["pending-r1 Hello"]));
  // Once the realtime store holds no pending message, the hook rebuilds it from the draft, under
  // the same id, so the row doesn't change.
  await act(async () => useCompanionRealtimeStore.getState().resetRealtime());
  expect(shown()).toEqual(["pending-r1 Hello"]);

  // The shared `client_message_id` "r1" ties this row to the open send. The list must then hold
  // one message under its stored id, not both copies.
  const stored = { id: "100", client_message_id: "r1", being_id: "2", chat_id: "10", role: "user", text: "Hello" };
  await act(() => companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [stored] } })));
  await waitFor(() => expect(shown()).toEqual(["100 Hello"]));
  expect(result.current.requestInFlight).toBe(false);
});

test("a picture that wasn't understood is told about once, and not while the being answers", async () => {
  const failure = { caption_error_code: "APP-IMAGE-003", caption_request_id: "r9" };
  const stored = { id: "200", being_id: "2", chat_id: "20", role: "user", text: "Look!", ...failure };
  await companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [stored] } }));
  const { result } = await renderHook(() => useSessionStreamViewModel(null, "2", "20", {}));
  await waitFor(() => expect(result.current.replyFailure).toMatchObject({ code: "APP-IMAGE-003", requestId: "r9" }));

  // Kept to compare identity with `toBe` below: an equal but new object would count as a new
  // failure and show again after being dismissed.
  const told = result.current.replyFailure;
  const setTyping = (typing: boolean) =>
    act(async () => useCompanionRealtimeStore.getState().setChatUI("20", { typing }));
  await setTyping(true);
  expect(result.current.replyFailure).toBeUndefined();
  await setTyping(false);
  expect(result.current.replyFailure).toBe(told);
});

test("the words of a reply stay through a lost connection, until it goes on or is stored", async () => {
  const { setChatStream, resetLiveState } = useCompanionRealtimeStore.getState();
  const reply = { type: "assistant_stream", chat_id: "30", being_id: "2", request_id: "r3" } as const;
  const stream = (text: string, done = false) =>
    act(async () => setChatStream("30", { ...reply, assistant_message_id: "301", text, done }));
  // Counts the renders of the whole screen's hook, which may follow the reply's outline but not
  // its text.
  let draws = 0;
  const { result } = await renderHook(() => {
    draws++;
    return useSessionStreamViewModel(null, "2", "30", {});
  });
  // The words come from a second hook, as in the reply's own row, because the view model only
  // tells that a reply is running.
  const words = await renderHook(() => useStreamingReply("30", "r3"));
  const shown = () => {
    const { typing, requestInFlight } = result.current;
    return [typing, typing && words.result.current.typingText, requestInFlight];
  };
  await stream("Good");
  // The stream is gone here, yet the reply must stay. It is held for two seconds at most, so the
  // next piece has to follow within that time.
  await act(async () => resetLiveState());
  expect(shown()).toEqual([true, "Good", true]);
  await stream("Good evening");
  expect(shown()).toEqual([true, "Good evening", true]);
  const before = draws;
  // Only the text grows, and the outline stays equal, so the count must not move.
  await stream("Good evening to");
  expect(draws).toBe(before);

  // A finished reply with text is also held after a loss, since its stored copy is still to come.
  await stream("Good evening.", true);
  await act(async () => resetLiveState());
  expect(shown()).toEqual([true, "Good evening.", true]);
  // The id equals the stream's `assistant_message_id`, which ends the held reply at once instead
  // of after the two seconds.
  const stored = { id: "301", being_id: "2", chat_id: "30", role: "assistant", text: "Good evening." };
  await act(() => companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [stored] } })));
  await waitFor(() => expect(shown()).toEqual([false, false, false]));
  expect(result.current.messages.map(({ text }) => text)).toEqual(["Good evening."]);
});
