import { act, renderHook } from "@testing-library/react-native";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { useReturnedAttachments } from "./useReturnedAttachments";

const drafts = useChatDraftStore.getState;

test("a photo comes back with its message, and not with the same words typed again", async () => {
  const photos = [{ clientAttachmentId: "1" } as ChatAttachmentDraft];
  const sendMessage = async (text: string) => {
    await drafts().setPending("chat", { requestId: "r", text, beingId: "1", chatId: "2" });
    return true;
  };
  const { result } = await renderHook(() => useReturnedAttachments("chat", sendMessage));
  const [stage, unstage] = [jest.fn(), jest.fn()];
  result.current.stageRef.current = { stage, unstage };

  await act(() => result.current.send("Look", photos));
  await act(async () => {
    drafts().setDraft("chat", "Look");
    drafts().clearPending("chat", "r");
  });
  expect(stage).not.toHaveBeenCalled();

  await act(() => result.current.send("Look", photos));
  await act(async () => {
    drafts().restoreDraft("chat", "Look", drafts().pending.chat);
    drafts().clearPending("chat", "r");
  });
  expect(stage).toHaveBeenCalledWith(photos);

  await act(async () => drafts().takeArrived("chat", "r"));
  expect(unstage).toHaveBeenCalledWith(photos);
  expect(drafts().drafts.chat).toBe("");
});
