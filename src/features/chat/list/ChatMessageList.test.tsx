/*
 * Renders the real list inside its providers and checks which rows are drawn again while a reply
 * streams and when it ends, where the avatar of an unfinished reply leads, and when an edit
 * closes. Streamed text comes in through the real realtime store, and a wrapper around the message
 * bubble logs the id of each message drawn. `chat` builds the same tree every time with some props
 * replaced, so a test can rerender it and have the differences come from those props.
 */
import "react-native-gesture-handler/jestSetup";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { createRef } from "react";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { ChatFontSizeProvider } from "@/conversation/messages";
import type { KeepsakeSelection } from "@/conversation/sharing";
import { changeLanguage } from "@/core/i18n";
import type { ChatMessage } from "@/data/projections/chatMessage";
import { useCompanionRealtimeStore } from "@/data/realtime/realtimeStore";
import { ThemeProvider } from "@/slots/theme";
import { ChatMessageList, type ChatMessageActions, type ChatMessageListProps } from "./ChatMessageList";

jest.mock("react-native-keyboard-controller", () => ({ ClippingScrollView: "ClippingScrollView" }));
// The real hook imports the router, whose animation engine doesn't run in this test.
jest.mock("@/core/navigation/useLeaveGuard", () => ({ useLeaveGuard: () => ({ isAsking: false }) }));

/**
 * The name has to start with `mock`: Jest moves the factory below above this line and refuses
 * other outside variables in it. It is read only when a bubble is drawn, and by then it has its
 * value.
 */
const mockDrawn: string[] = [];
jest.mock("@/conversation/messages", () => {
  const messages = jest.requireActual("@/conversation/messages");
  const ChatMessageBubble = (props: { item: ChatMessage }) => {
    mockDrawn.push(props.item.id);
    return <messages.ChatMessageBubble {...props} />;
  };
  // Everything but the bubble stays real, so the font size provider and the hooks that read it
  // still share one context.
  return { ...messages, ChatMessageBubble };
});

/**
 * With initial metrics the provider draws its children at once and doesn't wait for a native
 * measurement, which wouldn't come here.
 */
const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };
/**
 * Odd ids are the user's questions and even ones are replies. The ids are numeric, so the messages
 * count as stored.
 */
const aMessage = (id: number) =>
  ({
    id: String(id),
    role: id % 2 ? "user" : "assistant",
    text: `Line ${id}`,
    attachments: [] as ChatMessage["attachments"],
    created_at: id,
    thinking: "",
    client_message_id: "",
  }) as ChatMessage;

const messages = [1, 2, 3, 4, 5].map(aMessage);
/**
 * Nothing is being chosen, but the object is still needed: without a selection the rows leave out
 * their bubbles.
 */
const nothingChosen = { active: false, selected: new Set<string>(), begin: jest.fn(), toggle: jest.fn() };
const actions = {
  selection: nothingChosen as unknown as KeepsakeSelection,
  loadOlderMessages: jest.fn(),
  updateMessage: jest.fn(),
  deleteMessage: jest.fn(),
  regenerateMessage: jest.fn(),
  onPositionChange: jest.fn(),
  onUserAvatarPress: jest.fn(),
  onEditStart: jest.fn(),
  onEditSendingMessage: jest.fn(),
};
/**
 * The request id matches the stream events in the first test, and "6" is the id under which the
 * finished reply arrives there.
 */
const streamIdentity = { requestId: "r", assistantMessageId: "6" };

/**
 * `props` comes last and so overrides the defaults. `canModifyMessages` isn't among them, so a
 * test that edits has to pass it.
 */
const chat = (props: Partial<ChatMessageListProps>) => (
  <SafeAreaProvider initialMetrics={metrics}>
    <ThemeProvider>
      <ChatFontSizeProvider>
        <ChatMessageList
          {...({ messages, streamIdentity, typing: true } as ChatMessageListProps)}
          {...actions}
          threadKey="1"
          initialMessagesReady
          activeUserId="Ada"
          activeUserTimeZone="UTC"
          assistantLabel="Mira"
          {...props}
        />
      </ChatFontSizeProvider>
    </ThemeProvider>
  </SafeAreaProvider>
);

beforeAll(() => changeLanguage("en"));

test("the words of a reply draw its own row anew and no other", async () => {
  const { rerender } = await render(chat({}));
  // Forgets the first drawing, which includes all the rows.
  mockDrawn.length = 0;
  const reply = { type: "assistant_stream", chat_id: "1", being_id: "2", request_id: "r", done: false } as const;
  const { setChatStream } = useCompanionRealtimeStore.getState();
  await act(async () => setChatStream("1", { ...reply, text: "Good" }));
  await act(async () => setChatStream("1", { ...reply, text: "Good evening" }));
  expect(screen.getByText(/Good evening/, { includeHiddenElements: true })).toBeTruthy();
  // The streaming row doesn't use `ChatMessageBubble` and leaves no entry, so an empty log means
  // that no other row was drawn.
  expect(mockDrawn).toEqual([]);

  // The previous reply can't be regenerated any more, and the question has a new neighbour.
  await rerender(chat({ typing: false, messages: [...messages, aMessage(6)] }));
  // The set drops repeated drawings: what counts is which rows were drawn, not how often. Rows 1
  // to 3 keep their neighbours and options, so they must be missing.
  expect([...new Set(mockDrawn)]).toEqual(["4", "5", "6"]);
});

test("a reply that is still being written leads to its being as the others do", async () => {
  // The list holds only a question, so the reply being written is the only row of the being, and
  // the button must be its avatar.
  await render(chat({ messages: [aMessage(1)] }));
  expect(screen.getByRole("button", { name: "Edit Mira", includeHiddenElements: true })).toBeTruthy();
});

test("an edit outlives changes of its message elsewhere, and ends when its own text has arrived", async () => {
  const messageActionsRef = createRef<ChatMessageActions>();
  const withLast = (text: string) => [...messages.slice(0, 4), { ...aMessage(5), text }];
  // A promise that stays pending, so that only the arriving text can close the sheet, and not the
  // answer to the update.
  const updateMessage = jest.fn(() => new Promise<boolean>(() => undefined));
  const idle = { typing: false, canModifyMessages: true, messageActionsRef, updateMessage };
  const { rerender } = await render(chat(idle));
  await act(async () => messageActionsRef.current!.editMessage("5"));
  const field = () => screen.queryByLabelText("Message", { includeHiddenElements: true });
  await fireEvent.changeText(field()!, "Mine");
  // The message changes, disappears and comes back. The draft survives because the list keeps the
  // edited message in its own state and the sheet's key is the message's id.
  for (const others of [withLast("Theirs"), messages.slice(0, 4), withLast("Theirs")]) {
    await rerender(chat({ ...idle, messages: others }));
    expect(field()).toHaveProp("value", "Mine");
  }
  await fireEvent.press(screen.getByText("Resend", { includeHiddenElements: true }));
  await rerender(chat({ ...idle, messages: withLast("Mine") }));
  expect(field()).toBeNull();
});
