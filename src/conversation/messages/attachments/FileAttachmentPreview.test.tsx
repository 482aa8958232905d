/*
 * Renders the file preview for one fixed PDF under a chosen access token and presses its button.
 * The first test goes through a failed download, a failure after a change of session, and a
 * success on the same mounted component, so its phases depend on their order and on the feedback
 * state and attachment store that they share.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";
import { feedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { startNewSession } from "@/core/sessionGuard";
import { storeLocalAttachmentDraft } from "@/data/media/attachments";
import { files } from "@/platform/files";
import { shareSheet } from "@/platform/sharing.node";
import { sessionStore } from "@/session/state";
import { ThemeProvider } from "@/slots/theme";
import { FileAttachmentPreview } from "./FileAttachmentPreview";

const letter = {
  id: "1",
  client_attachment_id: "c-1",
  file_name: "letter.pdf",
  mime_type: "application/pdf",
  size: 1048575,
  content_sha256: "",
};
const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

const show = (accessToken: string) => {
  sessionStore.setState({ accessToken });
  return render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider followSystem>
        <FileAttachmentPreview attachment={letter} />
      </ThemeProvider>
    </SafeAreaProvider>,
  );
};
const open = () => screen.getByRole("button", { name: t("message.openFile", { name: "letter.pdf" }) });

test("a file that can't be had is told, and once it is there other apps get it", async () => {
  jest.spyOn(console, "warn").mockImplementation();
  await show("token");
  // The size is one byte short of 1024 * 1024, so the label stays in kilobytes and rounds 1023.999
  // up to 1024.
  expect(screen.getByText("1024 KB")).toBeOnTheScreen();
  await act(() => fireEvent.press(open()));
  await waitFor(() =>
    expect(feedback.getSnapshot().entry?.options.text).toBe(
      `${t("message.openFileFailed")}\n${t("message.downloadFileFailed")}`,
    ),
  );
  // The button is disabled while loading, so its return marks the end of the first attempt.
  await waitFor(() => expect(open()).toBeEnabled());

  // Without this, the first attempt's message would still be there for the check below.
  feedback.clear();
  // The press isn't awaited, so the session changes while the file is still being fetched and the
  // failure belongs to the old one.
  await act(async () => {
    void fireEvent.press(open());
    startNewSession();
  });
  await waitFor(() => expect(open()).toBeEnabled());
  expect(feedback.getSnapshot().entry).toBeFalsy();

  const uri = `${files.cache}letter.pdf`;
  await files.writeText(uri, "Dear Mira");
  const { client_attachment_id: clientAttachmentId, file_name: fileName, mime_type: mimeType, size } = letter;
  // The draft carries the letter's `client_attachment_id`, which lets the next press find the file
  // on the device.
  await storeLocalAttachmentDraft({ clientAttachmentId, fileName, mimeType, size, uri, content: "" });
  await act(() => fireEvent.press(open()));
  await waitFor(() => expect(shareSheet.shared).toMatchObject([{ title: "letter.pdf", mimeType: "application/pdf" }]));
});

test("nobody signed in can open a file", async () => {
  await show("");
  expect(open()).toBeDisabled();
});
