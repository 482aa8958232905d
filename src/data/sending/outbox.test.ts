import { Code, ConnectError } from "@connectrpc/connect";
import { feedback } from "@/core/feedback/feedback";
import { ContentModerationError } from "@/core/rpc/moderation";
import { parseRecord } from "@/core/shared/json";
import { until } from "@/core/shared/waiting.testing";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { platformFaults } from "@/platform/faults";
import { files } from "@/platform/files";
import { keyValue } from "@/platform/keyValue";
import { confirmStored, doubtfulStart, leaveConversation, outgoing, post, readStored, type Route } from "./outbox";

afterEach(() => platformFaults.reset());

test("a picture that turns up in the conversation while the device still stores it leaves no record behind", async () => {
  const conversation = "phone:1:2";
  const uri = `${files.cache}a.png`;
  await files.writeBytes(uri, new Uint8Array([1]));
  const route: Route = { send: async () => {}, sync: async () => {}, isStored: async () => true, failureText: "" };
  const image = { clientAttachmentId: "a", fileName: "a.png", mimeType: "image/png", size: 1, content: "", uri };
  platformFaults.delay("files", 5);
  const sending = post(route, conversation, { kind: "image", image });
  await until(() => outgoing(conversation).length > 0);
  await confirmStored(conversation, new Set(["a"]));
  await sending;
  await readStored();
  expect(outgoing(conversation)).toEqual([]);
});

test("what failed is over once its words have left the composer or its page is gone, and goes out under its old id, which ends the word about it", async () => {
  const conversation = "phone:1:3";
  const sent: string[] = [];
  let failure: Error | undefined = new ConnectError("no answer", Code.Unavailable);
  const send: Route["send"] = async ({ id }) => {
    sent.push(id);
    if (failure) throw failure;
  };
  const route: Route = { send, sync: async () => {}, isStored: async () => false, failureText: "" };
  const write = (text: string) => useChatDraftStore.getState().setDraft(conversation, text);
  const states = () => outgoing(conversation).map(({ state }) => state);

  write("Hi");
  await post(route, conversation, { kind: "text", text: "Hi" });
  write("Hi\n\nIt rains");
  expect([states(), doubtfulStart(conversation, "Hi\n\nIt rains")]).toEqual([["failed"], "Hi"]);
  write("");
  write("Hi\n\nIt rains");
  expect([states(), doubtfulStart(conversation, "Hi\n\nIt rains")]).toEqual([[], ""]);
  await until(async () => (await storedStates()).includes("dropped"));

  await post(route, conversation, { kind: "sticker", stickerId: "s" });
  failure = new ContentModerationError("APP-CONTENT-001");
  feedback.clear();
  await post(route, conversation, { kind: "sticker", stickerId: "t" });
  expect(states()).toEqual(["failed", "refused"]);
  leaveConversation(conversation);
  await until(() => states().length === 0);

  const isTold = () => feedback.getSnapshot().entry?.phase === "visible";
  expect(isTold()).toBe(true);
  failure = undefined;
  await post(route, conversation, { kind: "sticker", stickerId: "s" });
  expect(isTold()).toBe(false);
  write("Hi");
  await post(route, conversation, { kind: "text", text: "Hi" });
  expect(sent).toEqual([sent[0], sent[1], sent[2], sent[1], sent[0]]);
  expect(useChatDraftStore.getState().drafts[conversation]).toBeUndefined();
});

async function storedStates(): Promise<unknown[]> {
  const keys = (await keyValue.keys()).filter((key) => key.startsWith("ostrel_outbox_"));
  return Promise.all(keys.map(async (key) => parseRecord(await keyValue.get(key))?.state));
}
