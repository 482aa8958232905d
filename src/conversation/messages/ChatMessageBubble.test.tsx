import "react-native-gesture-handler/jestSetup";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { StyleSheet, type ViewStyle } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { changeLanguage } from "@/core/i18n";
import type { ChatAttachment, ChatMessage } from "@/data/projections/chatMessage";
import { keyValue } from "@/platform/keyValue";
import { sessionStore } from "@/session/state";
import { BuiltinPreviewContext, BundledPreviewContext } from "@/slots/seam";
import { themeColors, ThemeProvider } from "@/slots/theme";
import { openPage } from "@/ui/kit/openPage.testing";
import { VoicePlaybackContext } from "../voice/voicePlayback";
import { BubblePreferencesProvider } from "./bubble/BubblePreferencesProvider";
import { ChatMessageBubble, type ChatMessageBubbleProps } from "./ChatMessageBubble";
import { ChatMessageEditModal } from "./ChatMessageEditModal";

const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };
const clip = { id: "7", mime_type: "audio/mp4", duration_ms: 4100, file_name: "voice.m4a" } as ChatAttachment;

const aMessage = (changes: Partial<ChatMessage>) =>
  ({ id: "5", role: "user", text: "hello", attachments: [], created_at: 1, thinking: "", ...changes }) as ChatMessage;

const page = (children: React.ReactNode) => (
  <SafeAreaProvider initialMetrics={metrics}>
    <ThemeProvider>{children}</ThemeProvider>
  </SafeAreaProvider>
);

const handlers = {
  onAssistantAvatarPress: jest.fn(),
  onUserAvatarPress: jest.fn(),
  onEdit: jest.fn(),
  onKeepsake: jest.fn(),
  onToggleActions: jest.fn(),
  onDeleteMessage: jest.fn(),
  onRegenerateMessage: jest.fn(),
};

const bubble = (message: Partial<ChatMessage>, props: Partial<ChatMessageBubbleProps> = {}) =>
  page(
    <ChatMessageBubble
      item={aMessage(message)}
      uiEditable
      spacing="mb-2"
      assistantLabel="Mira"
      assistantAvatarRef=""
      assistantAvatarSymbol=""
      actionsVisible
      canEdit
      canDelete
      showRegenerate
      mutationsDisabled={false}
      showAvatar
      showTime={false}
      timeZone="UTC"
      {...handlers}
      {...props}
    />,
  );

const buttons = () => screen.queryAllByRole("button").map((button) => String(button.props.accessibilityLabel));

beforeAll(() => changeLanguage("en"));
beforeEach(() => jest.spyOn(console, "info").mockImplementation());

test.each<[string, Partial<ChatMessage>, Partial<ChatMessageBubbleProps>, string[]]>([
  ["my message", {}, {}, ["Edit message", "Copy message", "Make a keepsake", "Delete message"]],
  [
    "a reply",
    { role: "assistant" },
    {},
    ["Edit Mira", "Edit message", "Copy reply", "Make a keepsake", "Regenerate reply"],
  ],
  ["an old message", {}, { canEdit: false, canDelete: false, onKeepsake: undefined }, ["Copy message"]],
  [
    "a message on its way",
    { delivery_status: "sending" },
    { onEditSending: jest.fn() },
    ["Copy message", "Put back in the text field"],
  ],
  ["actions that are closed", {}, { actionsVisible: false }, []],
])("%s offers what can be done with it", async (_, message, props, expected) => {
  for (const uiEditable of [true, false]) {
    await render(bubble(message, { ...props, uiEditable }));
    expect(buttons()).toEqual(expected);
  }
});

test("nothing that a skin is handed holds the session's token", async () => {
  sessionStore.setState({ accessToken: "secret" });
  let handed: object | undefined;
  const Message = (ui: object) => {
    handed = ui;
    return null;
  };
  const attachments = [
    { id: "8", mime_type: "image/png", file_name: "beach.png" },
    { id: "9", mime_type: "text/plain", file_name: "letter.txt" },
  ] as ChatAttachment[];
  await render(
    <BundledPreviewContext.Provider value={{ Message }}>{bubble({ attachments })}</BundledPreviewContext.Provider>,
  );
  const text = JSON.stringify(handed, (name, value: unknown) => (name.startsWith("_") ? undefined : value));
  expect(text).toContain("beach.png");
  expect(text).not.toContain("secret");
});

test("a message is deleted only after asking, and never while the conversation can't change", async () => {
  await render(bubble({}));
  await fireEvent.press(screen.getByRole("button", { name: "Delete message" }));
  await screen.rerender(bubble({}, { mutationsDisabled: true }));
  await fireEvent.press(screen.getByRole("button", { name: "Confirm" }));
  expect(handlers.onDeleteMessage).not.toHaveBeenCalled();
  await screen.rerender(bubble({}));
  await fireEvent.press(await screen.findByRole("button", { name: "Confirm", disabled: false }));
  expect(handlers.onDeleteMessage).toHaveBeenCalledWith("5");
  expect(screen.queryByRole("button", { name: "Confirm" })).toBeNull();
});

test("my text wraps within its share of the row; a skin sizes, colours and frames it itself", async () => {
  const around = () => {
    const views = [screen.getByText("hello")];
    for (let view = views[0]?.parent; view; view = view.parent) views.push(view);
    return views;
  };
  const styles = (name: keyof ViewStyle) =>
    around().map(({ props }) => StyleSheet.flatten<ViewStyle>(props.style)?.[name]);
  const message = bubble({ text: "hello" }, { bubbleSkin: "check_in_pass_mist", actionsVisible: false });
  await render(message);
  expect(styles("borderRadius")).toContain(25);
  const row = around().find(({ props }) => props.onLayout);
  await fireEvent(row!, "layout", { nativeEvent: { layout: { width: 400.2 } } });
  expect(styles("maxWidth")).toContain(300);

  await screen.rerender(<BuiltinPreviewContext value>{message}</BuiltinPreviewContext>);
  expect(screen.getByText("hello")).toHaveStyle({ fontSize: 14, lineHeight: 21 });
  expect(styles("borderRadius")).not.toContain(25);
});

test("my bubble stands out from the page, and keeps to the colours of a skin that places it as it comes", async () => {
  const { soft, plainBubble } = themeColors.light;
  const fills = () => {
    const found: unknown[] = [];
    for (let view = screen.getByText("hello").parent; view; view = view.parent) {
      found.push(StyleSheet.flatten<ViewStyle>(view.props.style)?.backgroundColor);
    }
    return found;
  };
  await render(bubble({}));
  expect(fills()).toContain(plainBubble.user);
  const Message = (ui: { bubble?: React.ReactNode }) => ui.bubble;
  await screen.rerender(
    <BundledPreviewContext.Provider value={{ Message }}>{bubble({})}</BundledPreviewContext.Provider>,
  );
  expect(fills()).toContain(soft);
  expect(fills()).not.toContain(plainBubble.user);
});

test("a reply gets a whole bubble where the user wants bubbles to be see-through", async () => {
  await keyValue.set("ostrel_bubble_background_v1", JSON.stringify({ transparency: 0.5 }));
  await render(
    <BubblePreferencesProvider>{bubble({ role: "assistant" }, { uiEditable: false })}</BubblePreferencesProvider>,
  );
  const around = [screen.getByText("hello")];
  for (let view = around[0]?.parent; view; view = view.parent) around.push(view);
  const styles = around.map(({ props }) => StyleSheet.flatten<ViewStyle>(props.style) ?? {});
  expect(styles).toContainEqual(expect.objectContaining({ borderRadius: 16, padding: 12 }));
  expect(styles).toContainEqual(expect.objectContaining({ marginTop: 0, marginBottom: 0 }));
});

test.each(["#", "<br>", "---", "![](x)"])("a message that is only %s shows what was written", async (text) => {
  await render(bubble({ text }));
  expect(screen.getByText(text)).toBeOnTheScreen();
});

test("a recording plays, and says while its words are awaited", async () => {
  const toggleAudio = jest.fn();
  const player = (message: Partial<ChatMessage>) => (
    <VoicePlaybackContext value={{ state: null, toggleAudio, stop: jest.fn() }}>
      {bubble({ text: "", attachments: [clip], ...message })}
    </VoicePlaybackContext>
  );
  await render(player({}));
  expect(screen.getByText("5″")).toBeOnTheScreen();
  expect(screen.getByText("Transcribing")).toBeOnTheScreen();
  await fireEvent.press(screen.getByRole("button", { name: "Play voice message" }));
  expect(toggleAudio).toHaveBeenCalledWith("5", clip);
  await screen.rerender(player({ asr_error_code: "asr_failed" }));
  expect(screen.queryByText("Transcribing")).toBeNull();
  await screen.rerender(player({ attachments: [clip, { ...clip, id: "8" }] }));
  expect(screen.queryByText("5″")).toBeNull();
});

test("a refused edit comes back with the rewritten text", async () => {
  let answer!: (updated: boolean) => void;
  const onUpdateMessage = jest.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));
  const onClose = jest.fn();
  const index = () => (
    <ChatMessageEditModal
      item={aMessage({})}
      visible
      isHistorical={false}
      mutationsDisabled={false}
      onSubmitted={jest.fn()}
      onClose={onClose}
      onUpdateMessage={onUpdateMessage}
    />
  );
  await openPage("/", { index });
  await fireEvent.changeText(screen.getByLabelText("Message"), " better ");
  await fireEvent.press(screen.getByText("Resend"));
  expect(onUpdateMessage).toHaveBeenCalledWith("5", "better", "user", false);
  await act(() => answer(false));
  expect(screen.getByLabelText("Message").props.value).toBe(" better ");
  expect(onClose).not.toHaveBeenCalled();
  await fireEvent.press(screen.getByText("Resend"));
  await act(() => answer(true));
  expect(onClose).toHaveBeenCalledTimes(1);
});
