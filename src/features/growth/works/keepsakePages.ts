import { plainText } from "@/conversation/messages/markdown/plainText";
import type { ChatKeepsake, KeepsakeMaterial } from "@/core/rpc/gen/companion/v1/companion_pb";
import type { KeepsakePagePart } from "../paper/KeepsakePaper";

/** Equal for the same message, wherever it was loaded from. */
export const materialKey = ({ reference, createdAt, text }: KeepsakeMaterial): string =>
  reference ? `${reference.source} ${reference.messageId} ${reference.replyIndex}` : `${createdAt} ${text}`;

const words = new WeakMap<KeepsakeMaterial, string>();

/**
 * The message's text as it reads in its conversation. Only messages of long chats contain Markdown, which is removed.
 */
export function wordsOfMaterial(material: KeepsakeMaterial): string {
  if (material.reference?.source === "phone") return material.text;
  const known = words.get(material) ?? plainText(material.text);
  words.set(material, known);
  return known;
}

const LINES_OF_A_PAGE = 13;
const LETTERS_OF_A_LINE = 38;
/** Every message also takes up the lines of its sender's name and the space below. */
const LINES_AROUND = 2;

/** Chinese characters are about twice as wide as letters. */
const linesOf = (text: string) =>
  text.split("\n").reduce((lines, line) => {
    const wide = line.match(/[\u2e80-\uffef]/g)?.length ?? 0;
    return lines + Math.max(1, Math.ceil((line.length + wide) / LETTERS_OF_A_LINE));
  }, LINES_AROUND);

/** Distributes the messages to pages without splitting any. The user's note comes last. */
export function paginateKeepsake(
  work: Pick<ChatKeepsake, "materials" | "annotation" | "layoutAssetKey">,
): KeepsakePagePart[][] {
  const parts: KeepsakePagePart[] = work.materials.map((material) => ({ text: wordsOfMaterial(material), material }));
  if (work.annotation.trim()) parts.push({ text: work.annotation.trim(), annotation: true });
  const isOneStrip = work.layoutAssetKey === "recap-long";
  const pages: KeepsakePagePart[][] = [[]];
  let lines = 0;
  for (const part of parts) {
    const more = linesOf(part.text);
    if (lines > 0 && lines + more > LINES_OF_A_PAGE && !isOneStrip) {
      pages.push([]);
      lines = 0;
    }
    pages.at(-1)!.push(part);
    lines += more;
  }
  return pages;
}
