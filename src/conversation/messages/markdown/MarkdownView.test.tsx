import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { openedAddresses } from "@/platform/openAddress.node";
import { ThemeProvider } from "@/slots/theme";
import { themeColors } from "@/slots/theme/colors";
import { markdownStyles } from "./markdownStyles";
import { MarkdownView, type MarkdownSettings } from "./MarkdownView";
import { MessageMarkdown } from "./MessageMarkdown";
import { parseMarkdown } from "./parseMarkdown";

const mockDrawText = jest.fn();
jest.mock("@/ui/kit", () => {
  const kit = jest.requireActual("@/ui/kit");
  const Text = (props: object) => {
    mockDrawText();
    return kit.Text(props);
  };
  return { ...kit, Text };
});

const styles = markdownStyles({ colors: themeColors.light, level: "standard" });

const show = (text: string, settings: Partial<MarkdownSettings> = {}) =>
  render(<MarkdownView blocks={parseMarkdown(text).blocks} settings={{ styles, Text, ...settings }} />);

it("opens web addresses only, and none in a text whose links are closed", async () => {
  const text =
    "[web](HTTPS://ostrel.example) [mail](mailto:a@b.c) [by name][1] ![picture](https://x.org/a.png)\n\n[1]: http://x.org";
  await show(text);
  for (const name of ["web", "mail", "by name"]) await fireEvent.press(screen.getByText(name));
  expect(openedAddresses).toEqual(["HTTPS://ostrel.example", "http://x.org"]);
  expect(screen.queryByText(/picture/)).toBeNull();

  await show(text, { linksOpen: false });
  await fireEvent.press(screen.getByText("web"));
  expect(openedAddresses).toHaveLength(2);
});

it("parts words where a reply breaks the line of a table", async () => {
  await show("| Rome |\n|-|\n| 18°<br>sun<u>ny</u> |");
  expect(screen.getByText("18°\nsunny")).toBeOnTheScreen();
});

it("makes one text of what can be selected together, without room below when asked", async () => {
  await show("one\n\ntwo", { selectable: true, trimTrailingParagraphSpacing: true });
  const text = screen.getByText("one\n\ntwo");
  expect(text.parent).toHaveStyle({ marginBottom: 0 });
  await show("one\n\ntwo");
  expect(screen.getByText("one").parent).toHaveStyle({ marginBottom: 10 });
});

it("draws only the end again while a text arrives", async () => {
  const paragraphs = Array.from({ length: 50 }, (_, index) => `Paragraph *${index}*`).join("\n\n");
  const message = (text: string) => (
    <ThemeProvider>
      <MessageMarkdown text={text} streaming onTextPress={() => undefined} />
    </ThemeProvider>
  );
  await render(message(paragraphs));
  mockDrawText.mockClear();
  await screen.rerender(message(`${paragraphs} goes on`));
  expect(screen.getByText("Paragraph 49 goes on▍")).toBeOnTheScreen();
  expect(mockDrawText.mock.calls.length).toBeLessThan(10);
});
