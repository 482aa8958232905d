/*
 * Checks the chat's navigation without React or a real viewport. `openChat` hands
 * `createChatNavigation` one inputs object that is changed in place, together with viewport
 * actions that only note their calls, so the tests can compare the order of requests. A position
 * report has to come before `navigatePrevious`, because the search starts from the messages last
 * reported as visible.
 */
import { initialChatRowIdentity, projectChatRows } from "@/conversation/rows/chatRows";
import type { ViewportPositionReport } from "@/conversation/viewport";
import type { ChatPosition } from "@/data/chatResume";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { createChatNavigation, type ChatViewportInputs } from "./useChatViewport";

jest.mock("@/slots/seam", () => ({ uiRuntime: { setInteractionLock: jest.fn() } }));

const aMessage = (id: number) =>
  ({ id: String(id), role: id % 2 ? "user" : "assistant", client_message_id: "" }) as ChatMessage;

/** A chat of questions (odd ids) and replies of which the newest are loaded, and a viewport that notes what it is asked. */
function openChat(oldest: number, newest: number) {
  const asked: string[] = [];
  const positions: ChatPosition[] = [];
  const inputs = { typing: false } as ChatViewportInputs;
  inputs.onPositionChange = (position) => void positions.push(position);
  // Loads the messages from `from` to the newest. Message 1 begins the chat, so older ones exist
  // as long as `from` is above 1.
  const load = (from: number) => {
    const messages = Array.from({ length: newest - from + 1 }, (_, index) => aMessage(from + index));
    const stream = { active: false, requestId: "", assistantMessageId: "" };
    const { rows } = projectChatRows(messages, stream, initialChatRowIdentity);
    Object.assign(inputs, { messages, rows, hasOlderMessages: from > 1 });
  };
  load(oldest);
  // Only notes the request. The page arrives when the test calls `showPage`.
  inputs.loadOlderMessages = () => asked.push("page");
  const navigation = createChatNavigation(() => inputs);
  navigation.actionsRef.current = {
    follow: () => asked.push("follow"),
    seek: (key) => asked.push(`seek ${key}`),
    // `push` returns the new length, which is at least 1, so `&&` goes on to return 7 as the
    // number of the operation.
    hold: () => asked.push("hold") && 7,
    browseEarlier: (operation) => asked.push(`browse ${operation ?? ""}`.trim()),
    resolve: (operation, key) => asked.push(`resolve ${operation} ${key}`),
  };
  // By default the report carries operation 7, the same as `hold` returns, and no `gestureAt`, so
  // it doesn't end a running search.
  const report = (visible: number[], state: object = {}) =>
    navigation.onPosition({
      state: { phase: "idle", operation: 7, initialized: true, intent: { kind: "latest" }, ...state },
      visibleKeys: visible.map((id) => `message:${id}`),
      anchor: { key: `message:${visible[0]}`, within: 12 },
    } as ViewportPositionReport);
  // The new page must be in the inputs before `messagesChanged` reads them, as in the hook, where
  // an effect calls it after the render.
  const showPage = (from: number) => {
    load(from);
    navigation.messagesChanged();
  };
  return { navigation, asked, positions, report, showPage };
}

test("goes to the question above the topmost one on screen", () => {
  const { navigation, asked, report } = openChat(11, 20);
  // Reply 16 is topmost and question 15 is loaded, so the viewport can seek it directly without
  // holding.
  report([16, 17, 18]);
  navigation.navigatePrevious();
  expect(asked).toEqual(["seek message:15"]);
});

test("holds still while it loads pages until the earlier question is there", () => {
  const { navigation, asked, report, showPage } = openChat(11, 20);
  report([11]);
  navigation.navigatePrevious();
  // Page 10 adds only a reply, so another page is requested. Page 8 brings question 9 and ends the
  // search, so page 1 causes no further call.
  showPage(10);
  showPage(8);
  showPage(1);
  expect(asked).toEqual(["hold", "page", "page", "resolve 7 message:9"]);
});

// The search runs as operation 7. A higher operation or a gesture after its start ends it, while a
// report from operation 6 is merely late.
test.each([
  ["leaves a reader alone who asked for another place", { operation: 8 }, []],
  ["leaves a reader alone who scrolled on", { gestureAt: Infinity }, []],
  ["isn't put off by a report from before", { operation: 6 }, ["resolve 7 message:9"]],
])("while the page is loading, %s", (_, state, then) => {
  const { navigation, asked, report, showPage } = openChat(11, 20);
  report([11]);
  navigation.navigatePrevious();
  // Message 14 is now on screen, but a search that goes on still counts from its anchor 11 and so
  // finds 9, not 13.
  report([14], state);
  showPage(1);
  expect(asked).toEqual(["hold", "page", ...then]);
});

test("reports where the reader is, but no place that is only on the way", () => {
  const { positions, report } = openChat(11, 20);
  // The distance from the end is 900 - 500 - 100 = 300, which is the `offsetY` expected below.
  const sizes = { contentHeight: 900, height: 500, offset: 100 };
  // Still on the way to a message and not exactly there, so nothing is reported. The hold after it
  // does count as a place, and at the latest message no anchor is kept.
  report([12], { intent: { kind: "message" }, exact: false, ...sizes });
  report([12], { intent: { kind: "hold" }, ...sizes });
  report([20]);
  expect(positions).toEqual([
    { kind: "anchor", messageId: "12", newestMessageId: "20", offsetY: 300, offsetWithinMessage: 12 },
    { kind: "latest" },
  ]);
});
