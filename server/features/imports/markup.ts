import TurndownService from "turndown";
import { gfm } from "turndown-plugin-gfm";

const writer = new TurndownService({
  headingStyle: "atx",
  codeBlockStyle: "fenced",
  bulletListMarker: "-",
  emDelimiter: "*",
  br: "",
}).use(gfm);
writer.remove(["script", "style"]);
// Previews and copies show the raw text, so only a "<" that would make text vanish as a tag is escaped.
writer.escape = (text) => text.replace(/<(?=[a-z/!])/gi, "\\<");

/** Turns HTML into Markdown, in which replies are written. */
export const markdownOf = (html: string): string => writer.turndown(html).replace(/^ +$/gm, "");

/** Replaces entities such as "&mdash;" and "&#39;" by their characters. */
export const withoutEntities = (text: string): string =>
  text.replace(/&(?:#\d+|#x[\da-f]+|[a-z]+\d*);/gi, (entity) => markdownOf(entity) || " ");
