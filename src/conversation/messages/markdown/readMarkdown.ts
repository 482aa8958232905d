import { parseMarkdown, type ParsedMarkdown } from "./parseMarkdown";
import { prepareMarkdownText, type PreparedText } from "./prepareText";

type ReadMarkdown = { streaming: boolean; prepared: PreparedText; parsed: ParsedMarkdown };

/** A message's text as blocks to draw. Given what was read before, it reads only what is new. */
export function readMarkdown(text: string, streaming: boolean, before?: ReadMarkdown): ReadMarkdown {
  const prepared = prepareMarkdownText(text, streaming, before?.prepared);
  return { streaming, prepared, parsed: parseMarkdown(prepared.text, before?.parsed) };
}
