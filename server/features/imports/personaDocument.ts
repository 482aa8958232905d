import { inflateSync } from "node:zlib";
import { filesIn, isZip, textIn } from "./files";
import { markdownOf, withoutEntities } from "./markup";

const MOST_CHARACTERS = 20_000;

/** The paragraphs of a document from a word processor. */
function wordText(archive: Uint8Array): string {
  const document = filesIn(archive).find(({ name }) => name === "word/document.xml");
  const markup = textIn(document?.unpack() ?? new Uint8Array());
  return withoutEntities(markup.replace(/<\/w:p>|<w:br[^>]*>/g, "\n").replace(/<[^>]+>/g, ""));
}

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
  if (/\.pdf$/i.test(fileName)) return pdfText(Buffer.from(content));
  if (isZip(content)) return wordText(content);
  return /\.html?$/i.test(fileName) ? markdownOf(textIn(content)) : textIn(content);
}

const NAMED = /^[\s#*\->]*(?:name|名字|姓名|角色)\s*[:：]\s*(.+)$/im;

/** Reads a character's name and description from a document by simple rules: there is no language model here. */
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
