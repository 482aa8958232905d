import { act, renderHook, waitFor } from "@testing-library/react-native";
import { Keyboard } from "react-native";
import { companionDatabase } from "@/data/database";
import { refreshLocalChatsProjection } from "@/data/projections/chats";
import { useFirstFill } from "@/data/sync/firstFill";
import * as chatHistory from "./chatHistory";
import { useChatHistorySearch } from "./useChatHistorySearch";

const say = (id: string, text: string) => ({ id, chat_id: "1", being_id: "mira", role: "user", text });

beforeEach(async () => {
  await companionDatabase.write(async (writer) => {
    await writer.reset();
    await writer.applyChanges({
      beings: { created: [{ id: "mira", name: "Mira" }] },
      chats: { created: [{ id: "1", being_id: "mira", title: "Tea" }] },
      messages: { created: [say("1", "Tea at five"), say("2", "No coffee")] },
    });
  });
  await refreshLocalChatsProjection();
});

test("one search follows the last of several letters, and a new message repeats it", async () => {
  const search = jest.spyOn(chatHistory, "searchChatHistory");
  const closeKeyboard = jest.spyOn(Keyboard, "dismiss");
  const { result, rerender } = await renderHook((input: string) => useChatHistorySearch("mira", input), {
    initialProps: "N",
  });
  const found = (ids: string[]) =>
    waitFor(() => expect(result.current?.groups[0]?.matches.map(({ messageId }) => messageId)).toEqual(ids), {
      timeout: 2000,
    });
  for (const typed of ["No", "No c", "No "]) await rerender(typed);
  expect(result.current).toBeUndefined();
  await found(["2"]);
  expect(search).toHaveBeenCalledTimes(1);
  await rerender(" No");
  expect(result.current?.groups).toHaveLength(1);
  search.mockRestore();

  await companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [say("3", "No tea")] } }));
  await found(["3", "2"]);
  expect(closeKeyboard).toHaveBeenCalledTimes(1);
});

test("an earlier search that ends last doesn't take the place of the answer", async () => {
  let endFirst!: (groups: []) => void;
  const search = jest.spyOn(chatHistory, "searchChatHistory");
  search.mockImplementationOnce(() => new Promise((resolve) => (endFirst = resolve)));
  const { result, rerender } = await renderHook((input: string) => useChatHistorySearch("mira", input), {
    initialProps: "Tea",
  });
  await waitFor(() => expect(search).toHaveBeenCalledTimes(1), { timeout: 2000 });
  await rerender("coffee");
  await waitFor(() => expect(result.current?.groups).toHaveLength(1), { timeout: 2000 });
  await act(async () => endFirst([]));
  expect(result.current?.groups).toHaveLength(1);
});

test("while older messages still come in, what isn't found isn't called missing", async () => {
  useFirstFill.setState({ isRunning: true });
  const search = jest.spyOn(chatHistory, "searchChatHistory").mockClear();
  const { result } = await renderHook(() => useChatHistorySearch("mira", "biscuits"));
  await waitFor(() => expect(search).toHaveBeenCalledTimes(1), { timeout: 2000 });
  await act(async () => void (await search.mock.results[0]!.value));
  expect(result.current).toBeUndefined();

  await companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [say("3", "No biscuits")] } }));
  await act(() => useFirstFill.setState({ isRunning: false }));
  await waitFor(() => expect(result.current?.groups).toHaveLength(1), { timeout: 2000 });
  search.mockRestore();
});

test("a search that fails isn't taken for one that finds nothing", async () => {
  jest.spyOn(console, "warn").mockImplementation();
  jest.spyOn(companionDatabase.db, "select").mockImplementationOnce(() => {
    throw new Error("disk I/O error");
  });
  const { result } = await renderHook(() => useChatHistorySearch("mira", "Tea"));
  await waitFor(() => expect(result.current).toMatchObject({ failed: true, groups: [] }), { timeout: 2000 });
});
