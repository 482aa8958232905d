import { companionDatabase } from "@/data/database";
import { readPendingVoice, savePendingVoice } from "./pendingVoice";
import { hasChatVoiceReceipt, rejectChatVoiceReceipt, waitForChatVoiceReceipt } from "./voiceReceipts";

const aRecording = (id: string) => ({
  id,
  scope: `chat:chat:1:10:${id}`,
  audio: new Uint8Array([1, 2, 3]),
  mimeType: "audio/mp4",
  durationMs: 500,
});

test("a voice message has arrived when its stored copy is on the device", async () => {
  const waiting = waitForChatVoiceReceipt("v1");
  expect(await hasChatVoiceReceipt("v1")).toBe(false);
  const message = { id: "100", client_message_id: "v1" };
  await companionDatabase.write((writer) => writer.applyChanges({ messages: { created: [message] } }));
  await waiting;
  expect(await hasChatVoiceReceipt("v1")).toBe(true);
  await expect(waitForChatVoiceReceipt("v2", AbortSignal.abort())).rejects.toThrow("voice_confirmation_canceled");
});

test.each([
  ["APP-CONTENT-001", false],
  ["APP-CONTENT-002", true],
])("refused with %s, the recording is kept: %s", async (code, isKept) => {
  const voice = aRecording(code);
  await savePendingVoice(voice);
  const waiting = waitForChatVoiceReceipt(code);
  await rejectChatVoiceReceipt(code, "LLM-MODEL-001", []);
  void rejectChatVoiceReceipt(code, code, ["other"]);
  await expect(waiting).rejects.toMatchObject({ code, categories: ["other"] });
  expect(await readPendingVoice(voice.scope)).toEqual(isKept ? voice : undefined);
});

test("a recording that hasn't arrived is never overwritten by the next one", async () => {
  const first = aRecording("first");
  await savePendingVoice(first);
  await expect(savePendingVoice({ ...first, id: "second" })).rejects.toThrow("pending_voice_exists");
  expect(await readPendingVoice(first.scope)).toEqual(first);
});
