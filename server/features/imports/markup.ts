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
// Readers see the raw text in previews and copies: only what would vanish as a tag is marked.
writer.escape = (text) => text.replace(/<(?=[a-z/!])/gi, "\\<");

/** A page or a part of one, as replies are written. */
export const markdownOf = (html: string): string => writer.turndown(html).replace(/^ +$/gm, "");

/** Puts in what "&mdash;" and "&#39;" stand for. */
export const withoutEntities = (text: string): string =>
  text.replace(/&(?:#\d+|#x[\da-f]+|[a-z]+\d*);/gi, (entity) => markdownOf(entity) || " ");
