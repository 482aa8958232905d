/*
 * Reads a character card out of a PNG picture, or puts one in. Reading walks the picture's chunks,
 * picks the text stored under a card keyword, decodes it from base64 and JSON, and gives missing
 * fields empty values. Both directions run chunksOf to the closing chunk, so a damaged picture is
 * refused either way.
 */
import { crc32 } from "node:zlib";
import { Code } from "@connectrpc/connect";
import { textsOf } from "@/core/shared/json";
import { refusal } from "../../feature";

/** What a character card says, under the names that its file uses. */
export interface CharacterCard {
  name: string;
  description: string;
  personality: string;
  scenario: string;
  first_mes: string;
  alternate_greetings: string[];
  mes_example: string;
  creator_notes: string;
  creator: string;
  character_version: string;
  tags: string[];
}

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
/** Keywords of the PNG text chunks that may hold a card, the newer format first. */
const KEYWORDS = ["ccv3", "chara"];

const invalid = (reason: string) => refusal(`roleplay.${reason}`, Code.InvalidArgument);

/**
 * Yields the chunks in file order, each made of four bytes of length, four of type, the data and
 * four of checksum. It ends normally at IEND alone; a cut or altered file throws, though the
 * chunks before the damage were already yielded.
 */
function* chunksOf(png: Buffer) {
  if (!png.subarray(0, 8).equals(SIGNATURE)) throw invalid("invalidPNG");
  for (let at = 8; at + 12 <= png.length;) {
    // The length counts the data alone, so `end` is where the checksum starts. A chunk at 8 with
    // 13 bytes of data has its checksum at 29, and the next chunk starts at 33.
    const end = at + 8 + png.readUInt32BE(at);
    const type = png.toString("latin1", at + 4, at + 8);
    // The bounds test must come first, since reading a checksum past the buffer would throw a
    // RangeError instead of the refusal.
    if (end + 4 > png.length || crc32(png.subarray(at + 4, end)) !== png.readUInt32BE(end)) break;
    yield { type, at, data: png.subarray(at + 8, end) };
    if (type === "IEND") return;
    at = end + 4;
  }
  throw invalid("invalidPNG");
}

function embeddedText(png: Buffer): string {
  const texts = new Map<string, string>();
  for (const { type, data } of chunksOf(png)) {
    const split = data.indexOf(0);
    if (type === "tEXt" && split > 0)
      texts.set(data.toString("latin1", 0, split).toLowerCase(), data.toString("latin1", split + 1));
  }
  const keyword = KEYWORDS.find((name) => texts.has(name));
  if (!keyword) throw invalid("invalidCard");
  return Buffer.from(texts.get(keyword)!, "base64").toString("utf8");
}

export function readCharacterCard(content: Uint8Array): CharacterCard {
  const text = embeddedText(Buffer.from(content));
  let fields: Record<string, unknown>;
  try {
    const card = JSON.parse(text) as { data?: unknown };
    // In the first version of the format, the fields stand at the top level.
    fields = Object(card.data ?? card) as Record<string, unknown>;
  } catch {
    throw invalid("invalidCard");
  }
  const textOf = (name: string) => (typeof fields[name] === "string" ? fields[name] : "");
  const listOf = (name: string) => textsOf(fields[name]);
  if (!textOf("name").trim()) throw invalid("nameRequired");
  return {
    name: textOf("name").trim(),
    description: textOf("description"),
    personality: textOf("personality"),
    scenario: textOf("scenario"),
    first_mes: textOf("first_mes"),
    alternate_greetings: listOf("alternate_greetings"),
    mes_example: textOf("mes_example"),
    creator_notes: textOf("creator_notes"),
    creator: textOf("creator"),
    character_version: textOf("character_version"),
    tags: listOf("tags"),
  };
}

/** The picture with a card in it. */
export function withCharacterCard(png: Buffer, card: Partial<CharacterCard>): Buffer {
  const json = JSON.stringify({ spec: "chara_card_v2", spec_version: "2.0", data: card });
  const body = Buffer.from(`tEXtchara\0${Buffer.from(json).toString("base64")}`, "latin1");
  const chunk = Buffer.alloc(body.length + 8);
  // The body begins with the four letters of the type, which the length leaves out but the
  // checksum covers.
  chunk.writeUInt32BE(body.length - 4, 0);
  body.copy(chunk, 4);
  chunk.writeUInt32BE(crc32(body), body.length + 4);
  // chunksOf finishes at IEND alone, so the last chunk is IEND and the new one goes right before
  // it.
  const end = [...chunksOf(png)].at(-1)!.at;
  return Buffer.concat([png.subarray(0, end), chunk, png.subarray(end)]);
}
