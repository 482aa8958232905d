import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useEffect } from "react";
import { changeLanguage } from "@/core/i18n";
import { applyClientSettings } from "@/core/settings/clientSettings";
import { ThemeProvider } from "@/slots/theme";
import { ChatTextInput, type ChatTextInputProps } from "@/ui/input";
import { ChatSpeechInput } from "./ChatSpeechInput";

const mounted = jest.fn();
function Field(props: ChatTextInputProps) {
  useEffect(() => void mounted(), []);
  return <ChatTextInput {...props} />;
}

const input = () => (
  <ThemeProvider>
    <ChatSpeechInput
      beingId="7"
      draftKey="chat:1:9"
      active
      disabled={false}
      onStart={() => undefined}
      onSend={async () => true}
    >
      <Field value="" />
    </ChatSpeechInput>
  </ThemeProvider>
);
const allowSpeech = () =>
  act(() => void applyClientSettings({ mode: "snapshot", revision: "1", items: { speech: { chatAsrEnabled: true } } }));

beforeAll(() => changeLanguage("en"));

test("neither late settings nor a new drawing end a recording or take the field from who is typing", async () => {
  await render(input());
  await allowSpeech();
  await fireEvent.press(await screen.findByRole("button", { name: "Record a voice message" }));
  await screen.findByText(/^0:0\d$/);

  await screen.rerender(input());
  expect(screen.getByText(/^0:0\d$/)).toBeOnTheScreen();
  expect(mounted).toHaveBeenCalledTimes(1);
  await fireEvent.press(screen.getByRole("button", { name: "Cancel" }));
  await screen.findByRole("button", { name: "Record a voice message" });
});
