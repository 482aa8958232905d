/*
 * Renders parsed Markdown and checks what the reader gets: which links open, how table cells
 * break, when paragraphs become one text and how little is drawn again while a text grows. The
 * texts go through parseMarkdown first, so parser and view are tested together.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text, type TextProps } from "react-native";
import { openedAddresses } from "@/platform/openAddress.node";
import { themeColors } from "@/presentation/theme/colors";
import { markdownStyles } from "./markdownStyles";
import { MarkdownView, type MarkdownSettings } from "./MarkdownView";
import { parseMarkdown, type ParsedMarkdown } from "./parseMarkdown";

const styles = markdownStyles({ colors: themeColors.light, level: "standard" });

const show = (text: string, settings: Partial<MarkdownSettings> = {}) =>
  render(<MarkdownView blocks={parseMarkdown(text).blocks} settings={{ styles, Text, ...settings }} />);

it("opens web addresses only, and none in a text whose links are closed", async () => {
  const text =
    "[web](HTTPS://ostrel.example) [mail](mailto:a@b.c) [by name][1] ![picture](https://x.org/a.png)<b>\n\n[1]: http://x.org";
  await show(text);
  for (const name of ["web", "mail", "by name"]) await fireEvent.press(screen.getByText(name));
  // The mail link was pressed too but opened nothing. The scheme in capitals is accepted and its
  // address passed on unchanged, while "by name" finds its address in the definition below the
  // paragraph.
  expect(openedAddresses).toEqual(["HTTPS://ostrel.example", "http://x.org"]);
  expect(screen.queryByText(/picture|<b>/)).toBeNull();

  await show(text, { linksOpen: false });
  await fireEvent.press(screen.getByText("web"));
  expect(openedAddresses).toHaveLength(2);
});

it("parts words where a reply breaks the line of a table", async () => {
  // The <br> becomes a line break, but the <u> tags vanish without splitting their word.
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
  let drawn = 0;
  // Made once outside `page`, so both renders get the same settings object and differ only in
  // their blocks.
  const settings = {
    styles,
    Text: (props: TextProps) => {
      drawn += 1;
      return <Text {...props} />;
    },
  };
  const paragraphs = Array.from({ length: 50 }, (_, index) => `Paragraph *${index}*`).join("\n\n");
  const page = ({ blocks }: ParsedMarkdown) => <MarkdownView blocks={blocks} cursorColor="red" settings={settings} />;
  let parsed = parseMarkdown(paragraphs);
  await render(page(parsed));
  // The first render draws all fifty paragraphs, so counting starts anew before the update.
  drawn = 0;
  parsed = parseMarkdown(`${paragraphs} goes on`, parsed);
  await screen.rerender(page(parsed));
  expect(screen.getByText("Paragraph 49 goes on▍")).toBeOnTheScreen();
  // Drawing everything again would count at least 50, so a number below 10 shows that most
  // paragraphs were left alone.
  expect(drawn).toBeLessThan(10);
});
