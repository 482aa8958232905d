import { parseMarkdown, type ParsedMarkdown } from "./parseMarkdown";
import { prepareMarkdownText, type PreparedText } from "./prepareText";

type ReadMarkdown = { streaming: boolean; prepared: PreparedText; parsed: ParsedMarkdown };

/** Reads a message's text into blocks. Given the previous result, it only reads what is new. */
export function readMarkdown(text: string, streaming: boolean, before?: ReadMarkdown): ReadMarkdown {
  const prepared = prepareMarkdownText(text, streaming, before?.prepared);
  // When the text is complete, it is read again: only then is it clear which tags have a partner, and what the link
  // references at its end refer to.
  const isNowWhole = before?.streaming && !streaming && /<\/|^\[.+\]: /m.test(text);
  const parsed = parseMarkdown(prepared.text, isNowWhole ? undefined : before?.parsed, { arriving: streaming });
  return { streaming, prepared, parsed };
}
