import { Code } from "@connectrpc/connect";
import { refusal, type Feature } from "../feature";
import type { AttachmentRecord, MessageRecord } from "../records";

/** Frames of 26 milliseconds. */
const TONE_FRAMES = 30;
const LOUDEST = 204;

/** Splits a text into the parts that are read aloud one by one. */
const sentences = (text: string): string[] => text.match(/[^.!?。！？\n]+[.!?。！？]*/gu) ?? [];

/**
 * A fading tone of 440 Hz as MP3, written bit by bit: of 576 frequency lines only the twelfth sounds, with the sign
 * that continues its wave from one granule to the next.
 */
function tone(): Uint8Array {
  const field = (value: number, bits: number) => value.toString(2).padStart(bits, "0");
  const frames = Array.from({ length: TONE_FRAMES }, (_, frame) => {
    const granules = [2 * frame, 2 * frame + 1].map((granule) => ({
      // Fields 2 to 11: no large values, the gain, no scale factors, one window, unused tables and regions, table B.
      side: field(13, 12) + field(0, 9) + field(LOUDEST - frame, 8) + field(0, 5) + field(0, 24) + field(1, 1),
      lines: `111111111110${field(granule % 4 < 2 ? 0 : 1, 1)}`,
    }));
    const sideInfo = field(0, 18) + granules.map(({ side }) => side).join("");
    const bits = field(0xfffb10c0, 32) + sideInfo + granules.map(({ lines }) => lines).join("");
    return bits.padEnd(104 * 8, "0");
  });
  return Uint8Array.from(frames.join("").match(/.{8}/g)!, (byte) => parseInt(byte, 2));
}

/** What a recording says, as the server writes it under a voice message. Empty for a message of words. */
export function transcriptOf({ text, attachments_json = "[]" }: MessageRecord): string {
  const [clip] = JSON.parse(attachments_json) as AttachmentRecord[];
  return text || !clip?.duration_ms ? "" : `I said this in ${Math.ceil(clip.duration_ms / 1000)} seconds.`;
}

/** A being's voice is a tone here, but it comes in as many parts as a real one. */
export const speech: Feature = {
  calls: {
    synthesizePhoneMessage({ messageId, partIndex }, { account }) {
      const parts = sentences(account.ledger.find("phone_mode_messages", messageId)?.text ?? "");
      if (partIndex >= parts.length) throw refusal("speech_unavailable", Code.NotFound);
      return { mimeType: "audio/mpeg", audio: tone(), partCount: parts.length };
    },
  },
};
