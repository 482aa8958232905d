import { selectChat, startNewChat } from "@/session/beings";
import { initialSessionState, sessionStore } from "@/session/state";
import { enterCreatedChat } from "./createdChat";

const waiting = { activeBeingId: "3", creatingChat: true, creatingChatRequestId: "r1" };

test.each([
  ["waits for it", () => undefined, "30"],
  ["has gone on to another chat", () => void selectChat("10", "3"), "10"],
  ["has gone on to another being", () => void startNewChat("4"), null],
])("a first message that comes late opens its chat unless the user %s", (_, goOn, openChat) => {
  sessionStore.setState({ ...initialSessionState, ...waiting, userId: "7" });
  goOn();
  enterCreatedChat("r1", "30", "3");
  expect(sessionStore.getState().activeChatId || null).toBe(openChat);
});
