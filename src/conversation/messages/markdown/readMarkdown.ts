import { parseMarkdown, type ParsedMarkdown } from "./parseMarkdown";
import { prepareMarkdownText, type PreparedText } from "./prepareText";

type ReadMarkdown = { streaming: boolean; prepared: PreparedText; parsed: ParsedMarkdown };

/** A message's text as blocks to draw. Given what was read before, it reads only what is new. */
export function readMarkdown(text: string, streaming: boolean, before?: ReadMarkdown): ReadMarkdown {
  const prepared = prepareMarkdownText(text, streaming, before?.prepared);
  // Only a whole text tells which tags have a partner, and where a link leads whose address stands at the end.
  const isNowWhole = before?.streaming && !streaming && /<\/|^\[.+\]: /m.test(text);
  const parsed = parseMarkdown(prepared.text, isNowWhole ? undefined : before?.parsed, { arriving: streaming });
  return { streaming, prepared, parsed };
}
