/*
 * Drives the file preview as a user would, with a content server started for the test and a share
 * sheet that records what it gets. The first test goes from a failed fetch to a successful one on
 * the same mounted component; the second shows that an empty access token disables the button.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import { SafeAreaProvider } from "react-native-safe-area-context";

import { feedback } from "@/core/feedback/feedback";
import { t } from "@/core/i18n";
import { startContentServer } from "@/data/media/contentServer.testing";
import { shareSheet } from "@/platform/sharing.node";
import { ThemeProvider } from "@/presentation/theme";

import { FileAttachmentPreview } from "./FileAttachmentPreview";

/**
 * The size is one byte short of 1024 × 1024: divided by 1024 it gives 1023.999, which the label is
 * expected to round to "1024 KB".
 */
const letter = {
  id: "1",
  client_attachment_id: "c-1",
  file_name: "letter.pdf",
  mime_type: "application/pdf",
  size: 1048575,
  content_sha256: "",
};
const metrics = { frame: { x: 0, y: 0, width: 390, height: 844 }, insets: { top: 0, right: 0, bottom: 0, left: 0 } };

const show = (accessToken: string) =>
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <ThemeProvider followSystem>
        <FileAttachmentPreview attachment={letter} accessToken={accessToken} />
      </ThemeProvider>
    </SafeAreaProvider>,
  );
const open = () => screen.getByRole("button", { name: t("message.openFile", { name: "letter.pdf" }) });

test("a file is fetched and handed to other apps; a failure is told and can be tried again", async () => {
  jest.spyOn(console, "warn").mockImplementation();
  const server = await startContentServer();
  await show("token");
  expect(screen.getByText("1024 KB")).toBeOnTheScreen();
  // The server has no content for this attachment yet, so the first press must fail.
  await act(() => fireEvent.press(open()));
  await waitFor(() =>
    expect(feedback.getSnapshot().entry?.options.text).toBe(
      `${t("message.openFileFailed")}\n${t("message.downloadFileFailed")}`,
    ),
  );
  server.content.set("/message-attachments/content?attachment_id=1", new Uint8Array(letter.size));
  // A press on a disabled button does nothing, so the second one waits until the button can be
  // used again.
  await waitFor(() => expect(open()).toBeEnabled());
  await act(() => fireEvent.press(open()));
  await waitFor(() => expect(shareSheet.shared).toMatchObject([{ title: "letter.pdf", mimeType: "application/pdf" }]));
  server.close();
});

test("nobody signed in can open a file", async () => {
  await show("");
  expect(open()).toBeDisabled();
});
