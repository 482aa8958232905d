import { applyClientSettings } from "@/core/settings/clientSettings";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { homeDraftKey } from "@/data/drafts/draftKeys";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { files } from "@/platform/files";
import { initialSessionState, sessionStore } from "../state";
import { selectChat } from "./beings";
import { createChat } from "./createChat";

const uri = `${files.cache}plan.txt`;
const file = {
  clientAttachmentId: "c-1",
  fileName: "plan.txt",
  mimeType: "text/plain",
  size: 4,
  content: "",
  uri,
};
const sendEvent = jest.fn(() => true);

beforeEach(() => {
  sendEvent.mockClear();
  sessionStore.setState({ ...initialSessionState, userId: "7", accessToken: "token" });
  useCompanionRealtimeStore.setState({ sendEvent, connectionState: "connected" });
  applyClientSettings({ mode: "snapshot", revision: "1", items: { contentModeration: { enabled: true, rules: [] } } });
});

test("the first message carries what its file holds at that moment", async () => {
  await files.writeText(uri, "plan");
  expect(await createChat("3", "Look at this", "high", [file])).toBe(true);
  const sent = { client_attachment_id: "c-1", file_name: "plan.txt", mime_type: "text/plain", content: "cGxhbg==" };
  expect(sendEvent).toHaveBeenCalledWith(expect.objectContaining({ text: "Look at this", attachments: [sent] }));
});

test("with an unreadable file nothing is sent, and the home takes another try", async () => {
  await files.delete(uri);
  expect(await createChat("4", "Look at this", "high", [{ ...file, clientAttachmentId: "c-2" }])).toBe(false);
  expect(sendEvent).not.toHaveBeenCalled();
  expect(sessionStore.getState().creatingChat).toBe(false);
  expect(useChatDraftStore.getState().pending[homeDraftKey("7", "4")]).toBeUndefined();
});

test("a user who goes on to another chat while the files are read has sent the message all the same", async () => {
  await files.writeText(uri, "plan");
  const sending = createChat("5", "Look at this", "high", [{ ...file, clientAttachmentId: "c-3" }]);
  await useChatDraftStore.getState().hydrate();
  selectChat("10", "4");
  expect(await sending).toBe(true);
  expect(sendEvent).toHaveBeenCalledTimes(1);
  expect(sessionStore.getState().activeChatId).toBe("10");
});

test("two taps open one chat", async () => {
  const taps = [createChat("6", "Hello", "off"), createChat("6", "Hello", "off")];
  expect(await Promise.all(taps)).toEqual([true, false]);
  expect(sendEvent).toHaveBeenCalledTimes(1);
});
