import { opensMarkup } from "@/conversation/messages/markdown/htmlTags";

/** A word in angle brackets that may be a tag. */
const TAG = /<(\/?)([a-z][a-z0-9]*)(?:\s[^<>]*)?\/?>/gi;
const isItalic = (name: string) => name === "i" || name === "em";
const isBlock = (name: string) => /^(p|div|li|h[1-6]|center|blockquote)$/.test(name);

/**
 * Removes web markup, which many cards contain. Its effect is kept in the way players write: as line breaks, and as
 * asterisks around narration. Other words in angle brackets stay. While the text arrives, an opening tag counts without
 * its closing one.
 */
export function withoutMarkup(text: string, arriving = false): string {
  if (!text.includes("<")) return text;
  const whole = arriving ? text.replace(/<\/?([a-z][a-z0-9]*)?$/i, "") : text;
  const tags = [...whole.matchAll(TAG)].map(([, slash, name = ""]) => slash + name.toLowerCase());
  const known = new Set(tags);
  const isMarkup = (name: string) =>
    name === "br" ||
    // Pictures in a text are never loaded.
    name === "img" ||
    (opensMarkup(`<${name}>`) && known.has(name) && (arriving || known.has(`/${name}`)));

  let italic = 0;
  let run = "";
  let result = "";
  const endRun = () => {
    result += italic > 0 ? run.replaceAll("*", "").replace(/\S(?:[^\n]*\S)?/g, "*$&*") : run;
    run = "";
  };
  let from = 0;
  for (const { 0: tag, 1: slash, 2: written = "", index } of whole.matchAll(TAG)) {
    const name = written.toLowerCase();
    if (!isMarkup(name)) continue;
    run += whole.slice(from, index);
    from = index + tag.length;
    if (isItalic(name)) {
      endRun();
      italic = Math.max(0, italic + (slash ? -1 : 1));
    }
    if (name === "br" || (slash && isBlock(name))) {
      run += "\n";
      // Many type a line break after the tag, too.
      if (whole[from] === "\n") from++;
    }
  }
  run += whole.slice(from);
  endRun();
  return result.trimEnd();
}
