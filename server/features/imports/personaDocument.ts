import { inflateSync } from "node:zlib";
import { isZip, readZip } from "./zip";

const MOST_CHARACTERS = 20_000;

const withoutTags = (markup: string) =>
  markup
    .replace(/<(script|style)[\s\S]*?<\/\1>/gi, "")
    .replace(/<\/(w:p|p|div|li|h\d|tr)>|<br[^>]*>/gi, "\n")
    .replace(/<[^>]+>/g, "")
    .replace(/&lt;/g, "<")
    .replace(/&gt;/g, ">")
    .replace(/&amp;/g, "&");

/** Reads PDFs whose texts are stored as plain strings. */
function pdfText(bytes: Buffer): string {
  const file = bytes.toString("latin1");
  const pages = [...file.matchAll(/stream\r?\n([\s\S]*?)\r?\nendstream/g)].map(([, stream = ""]) => {
    try {
      return inflateSync(Buffer.from(stream, "latin1")).toString("latin1");
    } catch {
      return stream;
    }
  });
  const shown = pages
    .join("\n")
    .matchAll(/\(((?:\\.|[^\\)])*)\)\s*(?:Tj|')|\[((?:\((?:\\.|[^\\)])*\)|[^\]])*)\]\s*TJ/g);
  return [...shown]
    .map(([, one, many = ""]) => one ?? [...many.matchAll(/\(((?:\\.|[^\\)])*)\)/g)].map((part) => part[1]).join(""))
    .join("\n")
    .replace(/\\([()\\])/g, "$1");
}

function documentText(fileName: string, content: Uint8Array): string {
  const bytes = Buffer.from(content);
  if (/\.pdf$/i.test(fileName)) return pdfText(bytes);
  if (isZip(content)) return withoutTags(readZip(content).get("word/document.xml")?.().toString("utf8") ?? "");
  const text = bytes.toString("utf8").replace(/^\uFEFF/, "");
  return /\.html?$/i.test(fileName) ? withoutTags(text) : text;
}

const NAMED = /^[\s#*\->]*(?:name|名字|姓名|角色)\s*[:：]\s*(.+)$/im;

/** What can be told of a character without understanding a word: who is named, what comes first, and all the rest. */
export function readPersona(fileName: string, content: Uint8Array) {
  const text = documentText(fileName, content).trim();
  const characters = [...text];
  const read = characters.slice(0, MOST_CHARACTERS).join("");
  const lines = read.split("\n").map((line) => line.replace(/^[\s#*>-]+|[\s*]+$/g, ""));
  const paragraphs = lines.filter(Boolean);
  const heading = paragraphs[0] && [...paragraphs[0]].length <= 24 ? paragraphs[0] : undefined;
  const name = NAMED.exec(read)?.[1]?.replace(/[*"]/g, "").trim() ?? heading ?? fileName.replace(/\.[^.]+$/, "");
  const about = paragraphs.find((line) => line !== heading && !NAMED.test(line) && [...line].length > 12) ?? "";
  return {
    name,
    description: [...about].slice(0, 160).join(""),
    instruction: read,
    sourceChars: BigInt(characters.length > MOST_CHARACTERS ? MOST_CHARACTERS : characters.length),
    truncated: characters.length > MOST_CHARACTERS,
    isReadable: characters.length > 20,
  };
}
