import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { feedback } from "@/core/feedback/feedback";
import type { ChatAttachmentDraft } from "@/data/drafts/attachmentDraft";
import { useChatDraftStore } from "@/data/drafts/chatDrafts";
import { useOutbox, type OutgoingMessage } from "@/data/sending/outbox";
import { systemClock } from "@/platform/clock";
import { keyValue } from "@/platform/keyValue";
import { ThemeProvider } from "@/slots/theme";
import { ChatComposer, type ChatComposerProps } from "./ChatComposer";

const key = "chat:1:912";
const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };
const draft = () => useChatDraftStore.getState().drafts[key];
const photo = (id: number): ChatAttachmentDraft => ({
  clientAttachmentId: `${id}`,
  fileName: `photo.${id}.jpg`,
  mimeType: "image/jpeg",
  size: 1,
  content: "",
  uri: "",
});

function Composer(props: Partial<ChatComposerProps>) {
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider followSystem>
        <ChatComposer
          draftKey={key}
          canSend
          sendMessage={async () => true}
          showStopReply={false}
          canStopReply={false}
          stopPending={false}
          stopReply={async () => true}
          failedDraft=""
          onFailedDraftConsumed={() => undefined}
          attachmentsEnabled
          attachmentMenuOpen={false}
          onAttachmentMenuOpenChange={() => undefined}
          {...props}
        />
      </ThemeProvider>
    </SafeAreaProvider>
  );
}

test("a failed message joins the stored text, once, also when it comes back before that was read", async () => {
  await keyValue.set("ostrel_chat_drafts_v3", JSON.stringify({ drafts: { [key]: "Stored" } }));
  const consumed = jest.fn();
  await render(<Composer failedDraft="Failed" onFailedDraftConsumed={consumed} />);
  await screen.findByDisplayValue("Stored\n\nFailed");
  expect(consumed).toHaveBeenCalledTimes(1);
});

test("a draft that a returned message made too long stays whole: a phone's field cuts what is over its limit", async () => {
  useChatDraftStore.getState().setDraft(key, "a".repeat(3000));
  await render(<Composer failedDraft={"b".repeat(3000)} />);
  const field = await screen.findByDisplayValue(/a\s+b/);
  expect(field.props.maxLength).toBe(draft()!.length);
  await fireEvent.changeText(field, "short again");
  expect(screen.getByDisplayValue("short again").props.maxLength).toBe(5000);
});

test("the draft takes only what somebody could have typed, whatever a skin's field reports", async () => {
  useChatDraftStore.getState().setDraft(key, "Kept");
  await render(<Composer />);
  for (const wrong of [{}, 5, undefined, "long".repeat(1_000_000)]) {
    await fireEvent.changeText(screen.getByDisplayValue("Kept"), wrong as string);
    expect(draft()).toBe("Kept");
  }
});

test("two taps send once, and what changed beyond the sent text stays whole", async () => {
  useChatDraftStore.getState().setDraft(key, " Hello ");
  let leave = (_left: boolean) => {};
  const sendMessage = jest.fn(() => new Promise<boolean>((resolve) => (leave = resolve)));
  await render(<Composer sendMessage={sendMessage} />);
  const button = screen.getByRole("button", { name: "Send" });
  await act(async () => {
    // Both presses come before the button is drawn again.
    button.props.onClick();
    button.props.onClick();
  });
  expect(sendMessage.mock.calls).toEqual([["Hello", []]]);
  // The user can't edit a text that is being sent, but another part of the app may still replace the draft.
  await fireEvent.changeText(screen.getByDisplayValue(" Hello "), "Hell");
  expect(draft()).toBe(" Hello ");
  await act(() => useChatDraftStore.getState().setDraft(key, "Something else"));
  await act(async () => leave(true));
  expect(draft()).toBe("Something else");
});

test("the field is free once the talk shows the message: the next follows by itself, and one that failed comes back", async () => {
  useChatDraftStore.getState().setDraft(key, "ha");
  const arrivals: ((isSent: boolean) => Promise<void>)[] = [];
  const sendMessage = jest.fn((text: string) => {
    const message = { id: text, conversation: key, content: { kind: "text", text }, createdAt: 0, state: "sending" };
    useOutbox.setState({ messages: [message as OutgoingMessage] });
    return new Promise<boolean>((resolve) =>
      arrivals.push(async (isSent) => {
        useOutbox.setState({ messages: isSent ? [] : [{ ...message, state: "failed" } as OutgoingMessage] });
        resolve(isSent);
      }),
    );
  });
  await render(<Composer sendMessage={sendMessage} />);
  const send = () => fireEvent.press(screen.getByRole("button", { name: "Send" }));
  const type = async (...texts: string[]) => {
    for (const [place, text] of texts.slice(1).entries()) {
      await fireEvent.changeText(screen.getByDisplayValue(texts[place]!), text);
    }
  };
  await send();
  await type("", "h", "ha", "hah", "haha");
  await send();
  await type("haha", "haha so");
  expect(sendMessage).toHaveBeenCalledTimes(1);
  await act(() => arrivals[0]!(true));
  expect(sendMessage.mock.calls.map(([text]) => text)).toEqual(["ha", "haha"]);
  await screen.findByDisplayValue("so");

  await send();
  await act(() => arrivals[1]!(false));
  expect(sendMessage).toHaveBeenCalledTimes(2);
  await screen.findByDisplayValue("haha\n\nso");

  // The failed message may have arrived after all. It has to be sent unchanged, so that the server recognizes the
  // repetition.
  await send();
  await act(() => arrivals[2]!(true));
  await act(() => arrivals[3]!(true));
  expect(sendMessage.mock.calls.slice(2).map(([text]) => text)).toEqual(["haha", "so"]);
});

test("the second tap on send doesn't stop the reply that the first one asked for", async () => {
  const now = jest.spyOn(systemClock, "now").mockReturnValue(10_000);
  useChatDraftStore.getState().setDraft(key, "Hello");
  const stopReply = jest.fn(async () => true);
  const { rerender } = await render(<Composer />);
  await fireEvent.press(screen.getByRole("button", { name: "Send" }));
  await rerender(<Composer showStopReply canStopReply stopReply={stopReply} />);
  const tapAfter = async (milliseconds: number) => {
    now.mockReturnValue(10_000 + milliseconds);
    await fireEvent.press(screen.getByRole("button", { name: "Stop the reply" }));
    return stopReply.mock.calls.length;
  };
  expect([await tapAfter(200), await tapAfter(1_000)]).toEqual([0, 1]);
  now.mockRestore();
});

test("a letter typed while the field is emptied doesn't bring the sent text back, unless the message came back", async () => {
  const typed = async (texts: string[]) => {
    const drafts = [];
    for (const text of texts) {
      await fireEvent.changeText(screen.getByDisplayValue(draft() ?? ""), text);
      drafts.push(draft());
    }
    return drafts;
  };
  useChatDraftStore.getState().setDraft(key, "Good");
  await render(<Composer />);
  await fireEvent.press(screen.getByRole("button", { name: "Send" }));
  expect(await typed(["Good n", "Good ni", "nig", "night"])).toEqual(["n", "ni", "nig", "night"]);

  // Texts are trimmed before sending, so a returned text has no space at its end.
  expect(await typed(["night "])).toEqual(["night "]);
  await fireEvent.press(screen.getByRole("button", { name: "Send" }));
  await act(() => useChatDraftStore.getState().restoreDraft(key, "night"));
  expect(await typed(["night !"])).toEqual(["night !"]);
});

test("more photos than allowed are refused before anything leaves", async () => {
  useChatDraftStore.getState().setDraft(key, "Look");
  const sendMessage = jest.fn(async () => true);
  await render(
    <Composer
      sendMessage={sendMessage}
      attachmentMenuOpen
      extraItems={(_count, select) => <Text onPress={() => select([1, 2, 3, 4].map(photo))}>Pick</Text>}
    />,
  );
  await fireEvent.press(screen.getByText("Pick"));
  await fireEvent.press(screen.getByRole("button", { name: "Send" }));
  expect(sendMessage).not.toHaveBeenCalled();
  expect(feedback.getSnapshot().entry?.options.text ?? "").toContain("up to 3 photos");
  expect(draft()).toBe("Look");

  await fireEvent.press(screen.getByRole("button", { name: "Remove photo.1.jpg" }));
  expect(screen.queryByText("photo.1")).toBeNull();
  await fireEvent.press(screen.getByRole("button", { name: "Send" }));
  expect(sendMessage).toHaveBeenCalledWith("Look", [2, 3, 4].map(photo));
});

test("what is too much for one message isn't added, and named", async () => {
  feedback.clear();
  const plan = { ...photo(5), fileName: "plan.pdf", mimeType: "application/pdf", size: 4_000_000 };
  const film = { ...photo(6), fileName: "film.gif", mimeType: "image/gif", size: 9_000_000 };
  await render(
    <Composer
      attachmentMenuOpen
      extraItems={(_count, select) => <Text onPress={() => select([plan, film, photo(7)])}>Pick</Text>}
    />,
  );
  await fireEvent.press(screen.getByText("Pick"));
  expect(feedback.getSnapshot().entry?.options.text).toMatch(/film\.gif\n.*12 MB/);
  expect(screen.queryAllByRole("button", { name: /^Remove/ })).toHaveLength(2);
});

test.each<[string, string, Partial<ChatComposerProps>, string, boolean]>([
  ["a running reply", "text", { showStopReply: true, canStopReply: true }, "Stop the reply", false],
  ["a reply being stopped", "text", { canStopReply: true, stopPending: true }, "Stop the reply", true],
  ["an empty draft", "  ", { emptyAction: { label: "Photos", onPress: () => {} } }, "Photos", false],
  ["a blank draft without another action", "  ", {}, "Send", true],
])("the button during %s", async (_case, text, props, name, disabled) => {
  useChatDraftStore.getState().setDraft(key, text);
  await render(<Composer {...props} />);
  expect(screen.getByRole("button", { name }).props.accessibilityState?.disabled ?? false).toBe(disabled);
});
