/*
 * Renders the real provider around one message and checks that playback ends once that message's
 * id is missing from messageIds. The child prints the playback status, so the test can press it
 * and read the outcome from the screen.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import type { ChatAttachment } from "@/data/projections/chatMessage";
import { ThemeProvider } from "@/slots/theme";
import { useVoicePlayback } from "./voicePlayback";
import { VoicePlaybackProvider } from "./VoicePlaybackProvider";

const clip = { id: "5", client_attachment_id: "clip", file_name: "voice.m4a", mime_type: "audio/mp4", size: 3 };

function Message() {
  const playback = useVoicePlayback();
  return (
    <Text onPress={() => playback?.toggleAudio("9", clip as ChatAttachment)}>
      {playback?.state?.status ?? "silent"}
    </Text>
  );
}

test("a recording falls silent when its message leaves the chat", async () => {
  const chat = (messageIds: string[]) => (
    <ThemeProvider>
      <VoicePlaybackProvider accessToken="" scope="chat:1" messageIds={messageIds}>
        <Message />
      </VoicePlaybackProvider>
    </ThemeProvider>
  );
  const { client_attachment_id: clientAttachmentId, file_name: fileName, mime_type: mimeType, size } = clip;
  await storeLocalAttachmentDraft({
    clientAttachmentId,
    fileName,
    mimeType,
    size,
    durationMs: 900,
    content: "AQID",
    uri: "",
  });
  await render(chat(["9"]));
  await fireEvent.press(screen.getByText("silent"));
  expect(screen.getByText("loading")).toBeOnTheScreen();
  // Message stays mounted and would still ask for "9"; the list given to the provider is what
  // changes. The silence therefore comes from the provider's effect and not from unmounting.
  await act(() => screen.rerender(chat(["10"])));
  expect(screen.getByText("silent")).toBeOnTheScreen();
});
