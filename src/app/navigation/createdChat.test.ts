/*
 * Checks what happens when the chat made by a first message becomes known only after the user may
 * have moved on. Each case sets up the stores, lets the user act, and then reports chat 30 for
 * request r1.
 */
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { selectChat, startNewChat } from "@/session/beings/beings";
import { initialSessionState, sessionStore } from "@/session/state";
import { enterCreatedChat } from "./createdChat";

const waiting = { activeBeingId: "3", creatingChat: true, creatingChatRequestId: "r1" };

// Chat 30 opens only in the first case. In the others the user's later choice stands: chat 10
// stays open, or no chat at all on the new being's page.
test.each([
  ["waits for it", () => undefined, "30"],
  ["has gone on to another chat", () => void selectChat("10", "3"), "10"],
  ["has gone on to another being", () => void startNewChat("4"), null],
])("a first message that comes late opens its chat unless the user %s", (_, goOn, openChat) => {
  sessionStore.setState({ ...initialSessionState, ...waiting, userId: "7" });
  // Must come before enterCreatedChat, or the chat would arrive while the user still waits.
  goOn();
  enterCreatedChat("r1", "30", "3");
  expect(sessionStore.getState().activeChatId || null).toBe(openChat);
});

// The draft moves from the home key of user 7 and being 3 to the key of chat 30 only if the user
// waited. Otherwise it stays where it was typed.
test.each([
  ["waits for it", () => undefined, { "chat:7:30": "And another thing " }],
  ["has gone on to another chat", () => void selectChat("10", "3"), { "home:7:3": "And another thing " }],
])("what was typed behind a first message goes with it when the user %s", (_, goOn, drafts) => {
  sessionStore.setState({ ...initialSessionState, ...waiting, userId: "7" });
  const sent = { requestId: "r1", text: "Hello", beingId: "3", chatId: "" };
  useChatDraftStore.setState({ drafts: { "home:7:3": "And another thing " }, pending: { "home:7:3": sent } });
  goOn();
  enterCreatedChat("r1", "30", "3");
  const left = useChatDraftStore.getState();
  // The pending message has to be gone in both cases, wherever the draft ends up.
  expect([left.drafts, left.pending]).toEqual([drafts, {}]);
});
